# Reads the logs of test programs: shows what failed, and counts. Each log ends with "EXIT <code> <program>".
# A test that was to run and has no result counts as failed.

/^\[==========\] Running / { expected = $3 }
/^\[ RUN      \] / { test = $4; lines = 0 }
/^NOTE / { print substr($0, 6); next }
{ text[lines++] = $0 }

test && /\[       OK \] .* ms\)$/ { ++passed; finish() }
test && /\[  SKIPPED \] .* ms\)$/ { print "Skipped: " test; finish() }
test && /\[  FAILED  \] .* ms\)$/ { ++failed; ++seen; show(); finish() }

/^EXIT [0-9]+ test_/ {
  lost = expected - ended
  if ($2 != 0 && !seen && !lost) lost = 1  # it failed outside its tests
  if (lost) {
    show()
    print $3 " ended with code " $2 (test ? " in " test : "") "; tests without a result: " lost
    failed += lost
  }
  finish()
  expected = ended = seen = 0
}

function finish() {
  ++ended
  test = ""
  lines = 0
}

function show(i) {
  for (i = 0; i < lines; ++i) print text[i]
}

END {
  print times
  if (!passed && !failed) print "No test ran."
  print passed + 0 " passed, " failed + 0 " failed"
  exit failed || !passed
}

proc main rounds {
    set page(text) {}
    for {set i 1} {$i <= $rounds} {incr i} {
        append page(text) abcdefghij
    }
    puts [string length $page(text)]
}
main [lindex $argv 0]

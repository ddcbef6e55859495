proc main rounds {
    set numbers {}
    for {set i 1} {$i <= $rounds} {incr i} {
        lappend numbers $i
    }
    puts [llength $numbers]
}
main [lindex $argv 0]

proc main rounds {
    set numbers {}
    for {set i 1} {$i <= 50000} {incr i} {
        lappend numbers $i
    }
    set last 0
    for {set i 1} {$i <= $rounds} {incr i} {
        set last [lindex $numbers 0]
        set numbers [lreplace $numbers[set numbers {}] 0 0]
    }
    puts $last
}
main [lindex $argv 0]

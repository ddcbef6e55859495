proc main rounds {
    set numbers {}
    set number 1
    for {set i 1} {$i <= 200000} {incr i} {
        set number [expr {$number * 75 % 65537}]
        lappend numbers $number
    }
    for {set i 1} {$i <= $rounds} {incr i} {
        set numbers [lsort -integer $numbers]
    }
    puts [lindex $numbers 1999]
}
main [lindex $argv 0]

proc main rounds {
    set record {}
    for {set i 1} {$i <= 80000} {incr i} {
        lappend record field$i $i
    }
    set s 0
    for {set i 1} {$i <= $rounds} {incr i} {
        set s [expr {$s + [lindex $record [expr {2 * ($i % 80000) + 1}]] % 7}]
    }
    puts $s
}
main [lindex $argv 0]

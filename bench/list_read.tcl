proc main rounds {
    set names {}
    for {set i 1} {$i <= 100} {incr i} {
        lappend names "name $i"
    }
    set found 0
    for {set i 0} {$i < $rounds} {incr i} {
        set found [expr {$found + ([lindex $names [expr {$i % 100}]] eq {name 7})}]
    }
    puts $found
}
main [lindex $argv 0]

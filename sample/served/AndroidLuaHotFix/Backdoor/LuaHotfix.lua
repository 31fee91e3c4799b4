-- Mends panels between two updates: a function by the panel's name gets the panel's script and returns it, or another one in its place.
return {
    Hint = function(Hint) return Hint end,
}

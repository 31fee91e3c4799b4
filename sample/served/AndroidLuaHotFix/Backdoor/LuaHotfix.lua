-- Corrects panels between two updates of the game. There is a function for each panel to correct, by the panel's name. The function gets
-- the panel's script, and returns this script or another one that replaces it.
return {
    Hint = function(Hint) return Hint end,
}

-- Corrects the scripts of panels between two updates of the game. Each function gets the script of the panel with its name, and returns the
-- script that the game uses instead.
return {
    -- This example corrects nothing, because it returns the same script.
    Hint = function(Hint) return Hint end,
}

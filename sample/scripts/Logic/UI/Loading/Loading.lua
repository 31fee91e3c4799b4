-- Lies over the screen from which the player leaves for a map, until that can be seen.
return require 'Logic.UI.Waiting.Waiting'

-- Covers the previous screen until the player can see the map.
return require 'Logic.UI.Waiting.Waiting'

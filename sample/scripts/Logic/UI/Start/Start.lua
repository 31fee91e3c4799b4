-- Shows the game's name until the player is in.
local Panel = require 'Logic.UI.Panel'

return Panel.Extend {}

-- Shows the game's name until the player is logged in.
local Panel = require 'Logic.UI.Panel'

return Panel.Extend {}

-- The view of a map's scene: it tells the eye between which heights it may move, and where names hang.
local Class = require 'Utils.Class'
local Eye = require 'Logic.Maps.Eye'
local Names = require 'Logic.Maps.Names'

local View = Class()

function View:OnInit()
    Eye.Begin(self.View.Zoom)
    Names.Begin(self.View.Names)
end

return View

-- The view of a map's scene: it tells the eye between which heights it may move.
local Class = require 'Utils.Class'
local Eye = require 'Logic.Maps.Eye'

local View = Class()

function View:OnInit() Eye.Begin(self.View.Zoom) end

return View

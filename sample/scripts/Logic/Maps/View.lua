-- The script of a map's scene. It gives the objects of the scene to the scripts that need them: Eye gets the limits of the camera's height,
-- Names the root for the names of the villages, and Views the light and the place for the global map.
local Class = require 'Utils.Class'
local Eye = require 'Logic.Maps.Eye'
local Names = require 'Logic.Maps.Names'
local Views = require 'Logic.Maps.Views'

local View = Class()

function View:OnInit()
    Eye.Begin(self.View.Zoom)
    Names.Begin(self.View.Names)
    Views.light = self.View.Light
    Views.Begin {
        place = self.View.World,
        root = self.View.WorldRoot,
        low = 300,
        high = 1450,
        reach = 1000,
        x = -25,
        z = -60,
    }
end

return View

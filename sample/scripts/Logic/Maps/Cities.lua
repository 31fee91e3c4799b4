-- The cities of the global map. While they are active, the player looks at the global map. The cities and their names change with the
-- height of its camera.
local Class = require 'Utils.Class'
local Views = require 'Logic.Maps.Views'

local LEVELS = 4

local Cities = Class()

function Cities:Start()
    local view = self.View
    for level = 1, LEVELS do
        for _, landmark in ipairs(view['Landmarks' .. level]) do landmark:SetParam(view.Camera, level) end
        for _, label in ipairs(view['Labels' .. level]) do label:SetParam(view.Camera, level) end
    end
end

function Cities:OnEnable()
    Views.current = Views.WORLD
    Views.camera = self.View.Camera
end
function Cities:OnDisable() Views.current = Views.ISLAND end

return Cities

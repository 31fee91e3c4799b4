-- The cities of the global map: while they stand there it is what the player sees, and they and their names follow the height of its camera.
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

function Cities:OnEnable() Views.current, Views.camera = Views.WORLD, self.View.Camera end
function Cities:OnDisable() Views.current = Views.ISLAND end

return Cities

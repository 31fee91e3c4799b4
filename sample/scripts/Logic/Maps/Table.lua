-- The global map: while it stands there it is what the player sees, and its cities and their names follow the height of its camera.
local Class = require 'Utils.Class'
local Views = require 'Logic.Maps.Views'

local LEVELS = 4

local Table = Class()

function Table:Start()
    local view = self.View
    for level = 1, LEVELS do
        for _, landmark in ipairs(view['Landmarks' .. level]) do landmark:SetParam(view.Camera, level) end
        for _, label in ipairs(view['Labels' .. level]) do label:SetParam(view.Camera, level) end
    end
end

function Table:OnEnable() Views.current = Views.WORLD end
function Table:OnDisable() Views.current = Views.ISLAND end

return Table

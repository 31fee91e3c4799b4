-- Where the signs over the map hang. Each root draws after the one before, so that their panels don't mix: numbers rise and go below the names.
local Class = require 'Utils.Class'

local TEMPLATE = 'assets/trelm/hotfixresources/prefabs/signs/roots.prefab'
local MOST = 500

local Signs = Class()

-- Once for the program: the roots outlive a restart of the scripts.
function Signs.SetUp()
    local map = MapMgr.Instance
    if map.UI3DRoot and not map.UI3DTroopHeadBarRoot then ResourcesUtil.SpawnGameObj(TEMPLATE, map.UI3DRoot) end
end

function Signs:OnInit()
    local map, view = MapMgr.Instance, self.View
    for place, root in ipairs { view.Figures, view.Numbers, view.Troops, view.Effects } do root:Init(place, MOST, 3000 + place * 100, false) end
    map.UI3DArmyHpRoot, map.UI3DTroopHeadBarRoot, map.UI3DCommonRoot, map.UI3DDamageNumRoot = view.Figures, view.Troops, view.Effects, view.Numbers
end

return Signs

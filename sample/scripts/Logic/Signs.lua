-- Creates the roots of all signs over the map. Each root is drawn after the previous one, so that their signs do not mix. Rising numbers,
-- for example, pass behind the names.
local Class = require 'Utils.Class'

local TEMPLATE = 'assets/trelm/hotfixresources/prefabs/signs/roots.prefab'
local MOST = 500

local Signs = Class()

-- Called at each start of the scripts. The roots are created only once, because they outlive the scripts.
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

-- Creates the parents of all signs over the map, which are called roots. There is one root for each kind of sign. Each root is drawn after
-- the previous one, so that their signs do not mix. Rising numbers, for example, pass behind the names.
local Class = require 'Utils.Class'

local TEMPLATE = 'assets/trelm/hotfixresources/prefabs/signs/roots.prefab'
-- A root distributes its signs to panels. This is the number of signs in each panel.
local SIGNS_PER_PANEL = 500
-- Position of the first root in the order of drawing, and the distance to the next one.
local FIRST_QUEUE = 3100
local QUEUE_STEP = 100

local Signs = Class()

-- Creates the root objects below which the signs are placed. After a restart of the scripts, these objects still exist.
function Signs.SetUp()
    local map = MapMgr.Instance
    if map.UI3DRoot and not map.UI3DTroopHeadBarRoot then ResourcesUtil.SpawnGameObj(TEMPLATE, map.UI3DRoot) end
end

function Signs:OnInit()
    local map = MapMgr.Instance
    local view = self.View
    for depth, root in ipairs { view.Figures, view.Numbers, view.Troops, view.Effects } do
        root:Init(depth, SIGNS_PER_PANEL, FIRST_QUEUE + (depth - 1) * QUEUE_STEP, false)
    end
    map.UI3DArmyHpRoot = view.Figures
    map.UI3DDamageNumRoot = view.Numbers
    map.UI3DTroopHeadBarRoot = view.Troops
    map.UI3DCommonRoot = view.Effects
end

return Signs

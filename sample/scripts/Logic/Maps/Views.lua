-- Which map the player looks at, the island or the global map. The client asks for this with the same numbers.
local Arrival = require 'Logic.Maps.Arrival'
local Eye = require 'Logic.Maps.Eye'

-- Camera height over the global map for a player who comes from the island, and over the island for a player who comes from the global map.
local ABOVE, BELOW = 340, 270

-- The templates of the global map. Each one can be created in a single frame.
local PARTS = { 'assets/trelm/maps/world/world.prefab', 'assets/trelm/maps/world/world.land.prefab' }

-- Seconds between two checks whether a template is loaded.
local PAUSE = 0.1

local Views = { ISLAND = 1, WORLD = 3 }

Views.current = Views.ISLAND

local world

function Views.IsIn(view) return view == Views.current end

-- Called by a scene with a place for the global map: { place, root, low, high, reach, x, z }. The camera's height is between low and high,
-- and the player's city lies at x and z.
function Views.Begin(globalMap)
    world, globalMap.built = globalMap, 0
    DataCacheUtil.SetWorldMapOffset(0, -10, 0)
end

-- Creates the parts of the global map up to this number.
local function build(parts)
    while world.built < parts do
        world.built = world.built + 1
        ResourcesUtil.SpawnGameObj(PARTS[world.built], world.root)
    end
end

-- Loads the global map, which is large, while the player already looks at the island.
function Views.Prepare()
    if not world or IsNil(world.place) or world.built == #PARTS then return end
    local next = world.built + 1
    ResourcesUtil.WarmUpAsset(PARTS[next])
    if not ResourcesUtil.IsLoading(PARTS[next]) then build(next) end
    LuaAssistantCommonUtil.CallDelay(Views.Prepare, PAUSE)
end

function Views.Show(view)
    if view == Views.current or not world or IsNil(world.place) then return end
    build(#PARTS)
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(world.place, view == Views.WORLD)
    world.camera = Views.camera
    Eye.Visit(view == Views.WORLD and world or nil)
    Eye.SetHeight(view == Views.WORLD and ABOVE or BELOW)
    if view == Views.WORLD then Eye.Show(world.x, world.z, true)
    else
        -- The camera is suddenly far below, so load what it sees there at once.
        Arrival.Complete()
    end
end

-- Called when the server has led the player to another map. The light chooses its model for the map when it becomes active, so switch it
-- off and on.
function Views.Enter()
    Views.Show(Views.ISLAND)
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(Views.light, false)
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(Views.light, true)
end

function Eye.OnLimit(isAbove)
    if isAbove == Views.IsIn(Views.WORLD) then return false end
    Views.Show(isAbove and Views.WORLD or Views.ISLAND)
    return true
end

return Views

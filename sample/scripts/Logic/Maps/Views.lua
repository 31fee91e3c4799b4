-- Which of the maps the player looks at. The client asks for them by these numbers.
local Arrival = require 'Logic.Maps.Arrival'
local Eye = require 'Logic.Maps.Eye'

-- Who rises over the island comes to the global map at the first height, and who sinks from there to the island at the second.
local ABOVE, BELOW = 340, 270

-- What stands on the global map, in parts that a frame can take.
local PARTS = { 'assets/trelm/maps/world/world.prefab', 'assets/trelm/maps/world/world.land.prefab' }

-- Seconds between two looks at what is on its way.
local PAUSE = 0.1

local Views = { ISLAND = 1, WORLD = 3 }

Views.current = Views.ISLAND

local world

function Views.IsIn(view) return view == Views.current end

-- A scene has a place for a global map, with its root: { place, root, low, high, reach, x, z }. The player's city lies at x and z.
function Views.Begin(globalMap)
    world, globalMap.built = globalMap, 0
    DataCacheUtil.SetWorldMapOffset(0, -10, 0)
end

-- So many of its parts stand from now on.
local function build(parts)
    while world.built < parts do
        world.built = world.built + 1
        ResourcesUtil.SpawnGameObj(PARTS[world.built], world.root)
    end
end

-- The global map is large: it comes while the player already looks at the island.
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
        -- the way home leads far down at once
        Arrival.Complete()
    end
end

-- The server has led the player to another map, over which another light lies.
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

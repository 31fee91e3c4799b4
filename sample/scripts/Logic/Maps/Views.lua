-- Which map the player looks at: the island or the global map. Views.ISLAND and Views.WORLD are the numbers by which the client knows them.
local Arrival = require 'Logic.Maps.Arrival'
local Eye = require 'Logic.Maps.Eye'

-- Height of the camera over the global map when the player comes from the island.
local WORLD_HEIGHT = 340
-- Height of the camera over the island when the player comes from the global map.
local ISLAND_HEIGHT = 270

-- The templates of the global map. There are two, because creating the whole map at once would take too long for one frame.
local PARTS = { 'assets/trelm/maps/world/world.prefab', 'assets/trelm/maps/world/world.land.prefab' }

-- Seconds between two checks whether a template is loaded.
local PAUSE = 0.1

local Views = { ISLAND = 1, WORLD = 3 }

Views.current = Views.ISLAND

-- The global map, as the scene has described it.
local world

function Views.IsIn(view) return view == Views.current end

-- Called by a scene that can show the global map. The parameter describes this map:
--   place      the object that is only active while the global map is shown
--   root       the parent for the parts of the map
--   low, high  limits of the camera's height
--   reach      greatest distance of the camera from the middle
--   x, z       position of the player's city
function Views.Begin(globalMap)
    world = globalMap
    world.builtCount = 0
    DataCacheUtil.SetWorldMapOffset(0, -10, 0)
end

-- Creates the parts of the global map up to this number.
local function build(partCount)
    while world.builtCount < partCount do
        world.builtCount = world.builtCount + 1
        ResourcesUtil.SpawnGameObj(PARTS[world.builtCount], world.root)
    end
end

-- Loads the global map, which is large, while the player already looks at the island.
function Views.Prepare()
    if not world or IsNil(world.place) or world.builtCount == #PARTS then return end
    local nextPart = world.builtCount + 1
    ResourcesUtil.WarmUpAsset(PARTS[nextPart])
    if not ResourcesUtil.IsLoading(PARTS[nextPart]) then build(nextPart) end
    LuaAssistantCommonUtil.CallDelay(Views.Prepare, PAUSE)
end

-- Shows the island or the global map.
function Views.Show(view)
    if view == Views.current or not world or IsNil(world.place) then return end
    build(#PARTS)
    local isWorld = view == Views.WORLD
    -- This also starts or stops the script Cities.lua of the global map, which sets Views.current and Views.camera.
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(world.place, isWorld)
    world.camera = Views.camera
    Eye.Visit(isWorld and world or nil)
    Eye.SetHeight(isWorld and WORLD_HEIGHT or ISLAND_HEIGHT)
    if isWorld then
        Eye.Show(world.x, world.z, true)
    else
        -- The camera is suddenly far below, so load what it sees there at once.
        Arrival.Complete()
    end
end

-- Called when the server has led the player to another map. The scene has a sun for the island and another one for the mines. The light
-- chooses between them when it becomes active, so switch it off and on.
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

-- The land as the server describes it: the map that is shown, its villages and their owners, and the parts that the player has uncovered.
-- The server calls each map a city.
local Names = require 'Logic.Maps.Names'
local ServerTime = require 'Logic.ServerTime'
local Session = require 'Logic.Session'
local Tasks = require 'Utils.Tasks'
local World = require 'Logic.World'

local OWN = require('GameData.Kinds').Side.own

-- Distance from the middle of a node to its edges, in units of the world.
local NODE_RADIUS = 2.5

-- The type of the map that is the player's island.
local ISLAND_TYPE = 0

local Land = {
    -- The map that is shown, as the server has described it: its id, its type (0 for the player's island), its path and its size.
    city = nil,
    -- True if the player wants to be in the mines. The server may still have to lead the player there.
    wantsMines = false,
    -- The sides of the war by their ids: { id, name, relation, color }.
    sides = {},
    -- The villages in the map's order: { id, name, level, owner, attacker }.
    villages = {},
    -- Called with the kind of news ('home', 'joined', 'lost' or 'attacked') and the village.
    OnNews = function() end,
    -- Called with a village whenever something about it has changed.
    OnChange = function() end,
    -- Called when another map is shown. The messages of the server call a map a city.
    OnCity = function() end,
    -- Called when the server has described the whole map to a player who enters it, with all armies.
    OnComplete = function() end,
}

-- The map with the war, about which the server also reports while another map is shown.
local island
-- True when the fog over the island exists.
local hasFog

-- Forgets everything that the server has told.
function Land.Clear()
    Land.city = nil
    Land.sides = {}
    Land.villages = {}
    Land.home = nil
    Land.wantsMines = false
    island = nil
    hasFog = false
    Names.Clear()
end

-- Returns the player's home village, or nil until the server has named it.
function Land.Home() return Land.home end

function Land.IsIsland() return Land.city ~= nil and Land.city.type == ISLAND_TYPE end

-- Returns true if the player is on the island and does not want to leave it.
function Land.IsStaying() return Land.IsIsland() and not Land.wantsMines end

-- Asks the server to lead the player into the mines, or back to the island.
function Land.Visit(wantsMines)
    Land.wantsMines = wantsMines
    Session.Ask(wantsMines and 'EnterDungeon' or 'LeaveDungeon')
end

-- Handles a message about the map. Messages for a map that the player has left are ignored. A message 'City' has to come first.
local function hear(name, handle)
    Session.Hear(name, function(message)
        local isExpected = island or name == 'City'
        if World.Shown() and isExpected then return handle(message) end
        DebugUtil.LogI(("Ignored the message '%s' for a map that the player has left."):format(name))
    end)
end

local function villageOf(id)
    local village = Land.villages[id]
    if not village then DebugUtil.LogE(('The server has sent a message about village %d, which does not exist.'):format(id)) end
    return village
end

-- Returns true if the villages of all lists exist.
local function doVillagesExist(...)
    for _, ids in ipairs { ... } do
        for _, id in ipairs(ids) do
            if not villageOf(id) then return false end
        end
    end
    return true
end

-- Returns the middle of a village on the ground.
function Land.PlaceOf(village)
    if not village.x then
        local middle = LuaAssistantAreaUtil.GetAreaFromIdx(island.id, village.id - 1)
        village.node = World.Shown():GetNodeIndex(middle.x, middle.y + island.row)
        village.x, village.z = World.PlaceOf(village.node)
    end
    return village.x, village.z
end

-- Returns the village whose middle is nearest to a place, and its distance.
function Land.Nearest(x, z)
    local nearest, smallestSquare
    for _, village in ipairs(Land.villages) do
        local villageX, villageZ = Land.PlaceOf(village)
        local squaredDistance = (villageX - x) ^ 2 + (villageZ - z) ^ 2
        if not smallestSquare or squaredDistance < smallestSquare then
            nearest = village
            smallestSquare = squaredDistance
        end
    end
    return nearest, smallestSquare and math.sqrt(smallestSquare)
end

-- Shows the names of all villages in uncovered land.
local function showNames()
    for _, village in ipairs(Land.villages) do
        if not Names.Has(village) then
            local x, z = Land.PlaceOf(village)
            local node = World.Shown():GetNodeCoord(village.node)
            local isUncovered = FogOfWarUtil.GetAreaFogData(node.x, node.y) == 1
            if isUncovered then Names.Show(village, x, z) end
        end
    end
end

local function reportChange(village)
    if Names.Has(village) then Names.Show(village, Land.PlaceOf(village)) end
    Land.OnChange(village)
end

-- Returns true if no chain of neighbouring villages connects a village with its owner's base any more.
function Land.IsCutOff(village)
    local owner = village.owner
    return owner ~= nil and not LuaAssistantAreaUtil.IsConnectedToUnion(island.id, owner.id, village.id)
end

Session.Hear('Time', function(time) ServerTime.Set(time.seconds, time.milliseconds) end)

local function showCity(city)
    -- If this map is already shown, the player has asked twice to be led there, and the server has answered twice. Showing the map again
    -- would move the camera away from where the player now looks.
    if Land.city and Land.city.id == city.id then return end
    local world = World.Shown()
    World2D.InitHexgonMap(city.width, city.height, NODE_RADIUS)
    if not world:LoadMap(city.id, city.path, 0, city.row, city.type) then return end
    world:SetCurrentMap(city.id)
    Land.city = city
    -- The first map that the server names is always the player's island.
    island = island or city
    Land.OnCity()
end

-- The message 'City' names the map that the player sees next: the island or the mines. Messages are handled one after the other, so the
-- later ones, which need the map, wait with this one until the map is loaded.
hear('City', function(city)
    ResourcesUtil.WarmUpAsset(city.path)
    Tasks.WaitUntil(function() return not ResourcesUtil.IsLoading(city.path) end)
    -- While the map of the mines was loading, the player may have left for the lobby and come back. Each visit begins on the island, so
    -- ignore the mines as long as the server has not named the island again.
    local isExpected = island or city.type == ISLAND_TYPE
    if World.Shown() and isExpected then showCity(city) end
end)

hear('Sides', function(message)
    Land.sides = {}
    for _, side in ipairs(message.list) do
        Land.sides[side.id] = side
        local color = side.color
        local r = math.floor(color / 0x10000) / 255
        local g = math.floor(color / 0x100) % 0x100 / 255
        local b = color % 0x100 / 255
        side.paint = Color.New(r, g, b)
        LuaAssistantAreaUtil.SetUnionColor(island.id, side.id, r, g, b, 1, r, g, b, 1)
    end
end)

hear('Villages', function(message)
    Land.villages = message.list
    for id, village in ipairs(Land.villages) do village.id = id end
end)

hear('Territory', function(land)
    local side = Land.sides[land.side]
    if not side or #land.bases == 0 then
        return DebugUtil.LogE(('The server has sent land for side %d, which does not exist or has no base.'):format(land.side))
    end
    if not doVillagesExist(land.bases, land.others) then return end
    LuaAssistantAreaUtil.InitUnion(island.id, side.id, land.bases, land.others)
    for _, ids in ipairs { land.bases, land.others } do
        for _, id in ipairs(ids) do Land.villages[id].owner = side end
    end
    if side.relation ~= OWN then return end
    Land.home = Land.villages[land.bases[1]]
    Land.OnNews('home', Land.home)
end)

hear('Joined', function(change)
    local village = villageOf(change.village)
    local side = Land.sides[change.side]
    if not village or not side then return end
    -- The village is no base of the side, and the border changes with an animation.
    LuaAssistantAreaUtil.ExpandVillageUnion(island.id, side.id, village.id, false, true)
    village.owner = side
    reportChange(village)
    Land.OnNews('joined', village)
end)

hear('Left', function(change)
    local village = villageOf(change.village)
    if not village then return end
    local wasOwn = village.owner and village.owner.relation == OWN
    LuaAssistantAreaUtil.CollapseVillageUnion(island.id, change.side, village.id, true)
    village.owner = nil
    reportChange(village)
    if wasOwn then Land.OnNews('lost', village) end
end)

hear('UnderAttack', function(change)
    local village = villageOf(change.village)
    if not village then return end
    village.attacker = Land.sides[change.attacker]
    local ownerId = village.owner and village.owner.id or 0
    LuaAssistantAreaUtil.SetBlinking(island.id, village.id, ownerId, village.attacker ~= nil)
    reportChange(village)
    if village.attacker then Land.OnNews('attacked', village) end
end)

-- The first message about the fog covers the whole land. Every message then opens the parts that it contains.
hear('Fog', function(fog)
    if not hasFog then
        local cellsPerRow = fog.width / fog.cellSize
        -- At first, nothing is visible.
        FogOfWarUtil.InitFogOfWarData(island.id, false)
        FogOfWarUtil.InitFogCellParam(fog.width, fog.height, fog.cellSize, fog.cellSize, cellsPerRow)
        hasFog = true
    end
    -- The first two arguments would cover or open whole cells. Both are false, so the client reads the bits of the nodes in each cell.
    for _, cell in ipairs(fog.cells) do FogOfWarUtil.SetFogDataByCell(false, false, cell.number, cell.nodes) end
    FogOfWarUtil.ResetFogBlockFlags()
    showNames()
end)

hear('Trench', function(trench) World2D.SetTrenchEndTime(trench.seconds) end)

hear('Complete', function() Land.OnComplete() end)

return Land

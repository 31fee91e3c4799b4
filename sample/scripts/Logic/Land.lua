-- The land as the server describes it: the city that is shown, its villages and their owners, and the parts that the player has uncovered.
local Names = require 'Logic.Maps.Names'
local ServerTime = require 'Logic.ServerTime'
local Session = require 'Logic.Session'
local Tasks = require 'Utils.Tasks'
local World = require 'Logic.World'

local NODE_RADIUS = 2.5

local Land = {
    -- The city that is shown, as the server has described it: its id, its type (0 for the player's island) and its map.
    city = nil,
    -- True if the player wants to be in the mines. The server may still have to lead the player there.
    wantsMines = false,
    -- The sides of the war by their ids: { id, name, relation, color }.
    sides = {},
    -- The villages in the map's order: { id, name, level, owner, attacker }.
    villages = {},
    -- OnNews is called with the kind of news and the village, OnChange with a village whenever something about it has changed.
    OnNews = function() end,
    OnChange = function() end,
    -- Called when another city is shown.
    OnCity = function() end,
    -- Called when the server has described the whole map to a player who enters it, with all armies.
    OnComplete = function() end,
}

local OWN = require('GameData.Kinds').Side.own

-- The city with the war, about which the server also reports while another city is shown. isCovered is true when the fog over it exists.
local island, isCovered

function Land.Clear()
    Land.city, Land.sides, Land.villages, Land.home = nil, {}, {}, nil
    island, isCovered, Land.wantsMines = nil, false, false
    Names.Clear()
end

-- Returns the player's home village, or nil until the server has named it.
function Land.Home() return Land.home end

function Land.IsIsland() return Land.city ~= nil and Land.city.type == 0 end

-- True if the player is on the island and does not want to leave it.
function Land.IsStaying() return Land.IsIsland() and not Land.wantsMines end

-- Asks the server to lead the player into the mines, or back to the island.
function Land.Visit(wantsMines)
    Land.wantsMines = wantsMines
    Session.Ask(wantsMines and 'EnterDungeon' or 'LeaveDungeon')
end

-- Handles a message about the map. Messages for a map that the player has left are ignored. A message 'City' has to come first.
local function hear(name, handle)
    Session.Hear(name, function(message)
        if World.Shown() and (island or name == 'City') then return handle(message) end
        DebugUtil.LogI(('%s came for a map that is gone.'):format(name))
    end)
end

local function villageOf(id)
    local village = Land.villages[id]
    if not village then DebugUtil.LogE(('The server speaks of a village %d, which there is not.'):format(id)) end
    return village
end

local function areVillages(...)
    for _, list in ipairs { ... } do
        for _, id in ipairs(list) do
            if not villageOf(id) then return false end
        end
    end
    return true
end

function Land.PlaceOf(village)
    if not village.x then
        local node = LuaAssistantAreaUtil.GetAreaFromIdx(island.id, village.id - 1)
        village.node = World.Shown():GetNodeIndex(node.x, node.y + island.row)
        village.x, village.z = World.PlaceOf(village.node)
    end
    return village.x, village.z
end

-- Returns the village whose middle is nearest to a place, and its distance.
function Land.Nearest(x, z)
    local nearest, best
    for _, village in ipairs(Land.villages) do
        local villageX, villageZ = Land.PlaceOf(village)
        local square = (villageX - x) ^ 2 + (villageZ - z) ^ 2
        if not best or square < best then nearest, best = village, square end
    end
    return nearest, best and math.sqrt(best)
end

-- Shows the names of all villages in uncovered land.
local function showNames()
    for _, village in ipairs(Land.villages) do
        if not Names.Has(village) then
            local x, z = Land.PlaceOf(village)
            local node = World.Shown():GetNodeCoord(village.node)
            if FogOfWarUtil.GetAreaFogData(node.x, node.y) == 1 then Names.Show(village, x, z) end
        end
    end
end

local function tell(village)
    if Names.Has(village) then Names.Show(village, Land.PlaceOf(village)) end
    Land.OnChange(village)
end

-- True if no chain of neighbouring villages connects a village with its owner's base any more.
function Land.IsCutOff(village)
    return village.owner ~= nil and not LuaAssistantAreaUtil.IsConnectedToUnion(island.id, village.owner.id, village.id)
end

Session.Hear('Time', function(time) ServerTime.Set(time.seconds, time.milliseconds) end)

local function show(city)
    -- The server answers twice if the player has asked twice to be led there. By now the player may look elsewhere, so ignore the second
    -- answer.
    if Land.city and Land.city.id == city.id then return end
    local world = World.Shown()
    World2D.InitHexgonMap(city.width, city.height, NODE_RADIUS)
    if not world:LoadMap(city.id, city.path, 0, city.row, city.type) then return end
    world:SetCurrentMap(city.id)
    Land.city = city
    -- The first city is the player's own island.
    island = island or city
    Land.OnCity()
end

-- All other messages about a city need its map, so this task waits until the map is loaded.
hear('City', function(city)
    ResourcesUtil.WarmUpAsset(city.path)
    Tasks.WaitUntil(function() return not ResourcesUtil.IsLoading(city.path) end)
    -- While the mines were loading, the player may have left the map and entered it again. A visit begins on the island, so ignore the
    -- mines then.
    if World.Shown() and (island or city.type == 0) then show(city) end
end)

hear('Sides', function(message)
    Land.sides = {}
    for _, side in ipairs(message.list) do
        Land.sides[side.id] = side
        local color = side.color
        local r, g, b = math.floor(color / 0x10000) / 255, math.floor(color / 0x100) % 0x100 / 255, color % 0x100 / 255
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
    if not side or #land.bases == 0 then return DebugUtil.LogE(('The land of side %d has no ruler or no base.'):format(land.side)) end
    if not areVillages(land.bases, land.others) then return end
    LuaAssistantAreaUtil.InitUnion(island.id, side.id, land.bases, land.others)
    for _, list in ipairs { land.bases, land.others } do
        for _, id in ipairs(list) do Land.villages[id].owner = side end
    end
    if side.relation ~= OWN then return end
    Land.home = Land.villages[land.bases[1]]
    Land.OnNews('home', Land.home)
end)

hear('Joined', function(change)
    local village, side = villageOf(change.village), Land.sides[change.side]
    if not village or not side then return end
    LuaAssistantAreaUtil.ExpandVillageUnion(island.id, side.id, village.id, false, true)
    village.owner = side
    tell(village)
    Land.OnNews('joined', village)
end)

hear('Left', function(change)
    local village = villageOf(change.village)
    if not village then return end
    local wasOwn = village.owner and village.owner.relation == OWN
    LuaAssistantAreaUtil.CollapseVillageUnion(island.id, change.side, village.id, true)
    village.owner = nil
    tell(village)
    if wasOwn then Land.OnNews('lost', village) end
end)

hear('UnderAttack', function(change)
    local village = villageOf(change.village)
    if not village then return end
    village.attacker = Land.sides[change.attacker]
    LuaAssistantAreaUtil.SetBlinking(island.id, village.id, village.owner and village.owner.id or 0, village.attacker ~= nil)
    tell(village)
    if village.attacker then Land.OnNews('attacked', village) end
end)

-- The first message about the fog covers the whole land. Every message then opens the parts that it contains.
hear('Fog', function(fog)
    if not isCovered then
        FogOfWarUtil.InitFogOfWarData(island.id, false)
        FogOfWarUtil.InitFogCellParam(fog.width, fog.height, fog.cellSize, fog.cellSize, fog.width / fog.cellSize)
        isCovered = true
    end
    for _, cell in ipairs(fog.cells) do FogOfWarUtil.SetFogDataByCell(false, false, cell.number, cell.nodes) end
    FogOfWarUtil.ResetFogBlockFlags()
    showNames()
end)

hear('Trench', function(trench) World2D.SetTrenchEndTime(trench.seconds) end)

hear('Complete', function() Land.OnComplete() end)

return Land

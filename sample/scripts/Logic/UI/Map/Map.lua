-- The panel over the map: it shows where the player looks and what the player owns, and leads to other places. It also loads the map, and
-- opens the cards of what the player touches there.
local Armies = require 'Logic.Armies'
local Arrival = require 'Logic.Maps.Arrival'
local Cards = require 'Logic.UI.Map.Cards'
local Eye = require 'Logic.Maps.Eye'
local Land = require 'Logic.Land'
local Music = require 'Logic.Music'
local Names = require 'Logic.Maps.Names'
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'
local Views = require 'Logic.Maps.Views'
local War = require 'Logic.War'
local World = require 'Logic.World'
local Zoom = require 'Logic.Zoom'

local SCENE = 'Isle'

-- A touch chooses a troop or a village whose middle is at most this far away. From high up troops look small, so their radius grows with
-- the height.
local TROOP_RADIUS, TROOP_RADIUS_BY_HEIGHT, VILLAGE_RADIUS = 4, 0.05, 15

local FIRST_HEIGHT, BESIDE_HOME, BELOW_HOME = 52, 15, 4
-- Height from which the player sees the mines together with the way that leads to them.
local ABOVE_MINES = 110

-- Two touches within this time in seconds, and within this distance in pixels, are a double click.
local DOUBLE_CLICK, SAME_PLACE = 0.35, 40

-- The music changes for a fight that is this near to the middle of the picture, and changes back so many seconds after its end.
local BATTLE_RADIUS, CALM = 40, 6

-- The keys of the texts for refused orders, by the server's number for the reason.
local REFUSALS = { 'Refused', 'RefusedNoWay', 'RefusedAllKnown' }

local Map = Panel.Extend {}
Map.isRaised = false

-- The panel while it is open. Then a function that shows what the player wants to see after the return to the island.
local shown, errand

-- Forgets what the server has told about the map, and closes the panels that show it.
local function forget()
    Cards.Close()
    Panels.Close 'Report'
    errand = nil
    War.Clear()
    Land.Clear()
end

-- Returns a function that shows again what the player sees now, for the time after a lost connection. If the player has not yet returned
-- from the last loss, the earlier function is still the right one.
local function wayBack()
    if not Land.Home() then return errand end
    if Land.wantsMines then return function() Land.Visit(true) end end
    -- The player was on the way home, which is where a new visit begins.
    if not Land.IsIsland() then return nil end
    local view, height, x, z = Views.current, Eye.Height(), Eye.Middle()
    return function()
        Views.Show(view)
        Eye.SetHeight(height)
        Eye.Show(x, z, true)
    end
end

-- Asks the server for the map. Called when the map's scene is loaded, and when the player is connected again.
local function enter()
    if not Panels.IsOpen 'Map' then return end
    MapMgr.Instance:CreateMapArea()
    if not World.Shown() then return end
    local back = wayBack()
    forget()
    errand = back
    Session.Ask 'EnterMap'
end

World2D.OnWorldLoaded = World2D.OnWorldLoaded + enter

function Map:OnInit()
    Panel.OnInit(self)
    self:OnClick('Lobby', self.OnBack)
    self:OnClick('Home', self.GoHome)
    Session.Listen(self, function(what)
        if what == 'player' then enter() end
        if what == 'stores' then self:ShowStores() end
    end)
end

function Map:OnOpen()
    Panel.OnOpen(self)
    self:ShowStores()
    if shown then return end
    shown, Cards.map = self, self
    Eye.OnTouch = Map.Choose
    Music.Play 'map'
    Armies.Prepare()
    Arrival.Begin(SCENE)
end

function Map:OnClose()
    if not shown then return end
    shown, Cards.map = nil, nil
    Eye.OnTouch = function() end
end

-- Leads back to the lobby.
function Map:OnBack()
    Session.Send 'LeaveMap'
    forget()
    -- Forget the map, so that messages that still arrive show nothing on it while it closes.
    World.Set(nil)
    SceneLoadMgr.LoadStartScene()
    Panels.Open 'Lobby'
    return true
end

function Map:ShowStores()
    for i, kind in ipairs { 'supplies', 'fuel', 'steel' } do self.View.Stores[i].text = Texts.Number(Session.stores[kind]) end
end

-- Returns the name of the place in the middle of the picture.
local function placeName()
    if Views.IsIn(Views.WORLD) then return Texts.Get 'World' end
    if not Land.IsIsland() then return Texts.Get 'Mines' end
    local village = Land.Nearest(Eye.Middle())
    return village and village.name or ''
end

function Map:ShowPlace()
    self.View.Place.text = placeName()
    self.View.Zoom.text = Texts.Get 'Map'
    self.View.HomeIcon.spriteName = Land.IsIsland() and 'IconHome' or 'IconGateOut'
end

local function troopAt(x, z)
    local nearest, best = nil, TROOP_RADIUS + Eye.Height() * TROOP_RADIUS_BY_HEIGHT
    for _, army in pairs(War.armies) do
        local armyX, armyZ = Armies.PlaceOf(army.side, army.id)
        local distance = army.isSeen and armyX and math.sqrt((armyX - x) ^ 2 + (armyZ - z) ^ 2)
        if distance and distance < best then nearest, best = army, distance end
    end
    return nearest
end

-- Returns the army and the village that the player has touched. Signs and names are checked first, because they stand in front of
-- everything else.
local function findAt(x, z, touch)
    local signed, named = HeadBarUpdateManager.Instance:GetUnitAt(touch), Names.At(touch)
    if signed then return War.armies[signed.uniqueId] end
    if named then return nil, Land.villages[named] end
    local village, distance = Land.Nearest(x, z)
    return troopAt(x, z), distance and distance <= VILLAGE_RADIUS and village or nil
end

local function choose(army, village)
    if army and army.owner.relation == War.Relation.own then Cards.Open('Troop', army)
    elseif village and not army then Cards.Open('Village', village)
    else Cards.Close()
    end
    -- Choose the army last, because the card of a troop removes the mark when it closes.
    War.Select(army)
end

-- The point of the screen where the player has just touched a target.
local aimed

-- Called when the player touches the map.
function Map.Choose(x, z, touch)
    if not Land.city or not Land.IsIsland() then return end
    -- The second touch of a double click on a target chooses nothing.
    if aimed and math.abs(touch.x - aimed.x) + math.abs(touch.y - aimed.y) < SAME_PLACE then return end
    local army, village = findAt(x, z, touch)
    if not War.chooseTarget then return choose(army, village) end
    -- A name plate hangs beside its village. A touch on the plate means the village, not the ground behind the plate.
    if village and Names.At(touch) then x, z = Land.PlaceOf(village) end
    War.chooseTarget(x, z, army, village)
    aimed = not War.chooseTarget and touch or nil
    LuaAssistantCommonUtil.CallDelay(function() aimed = nil end, DOUBLE_CLICK)
end

-- Shows a place on the island from near, so that the player sees every figure.
local function comeDown(x, z)
    Views.Show(Views.ISLAND)
    Eye.SetHeight(FIRST_HEIGHT)
    Eye.Show(x, z, true)
    -- Armies that appear in this frame look as they should from this height only if the client knows it.
    Zoom.Step()
end

-- Shows the place between the player's village and the river, where the player's troops meet the enemy.
local function lookAtHome(village)
    local x, z = Land.PlaceOf(village)
    comeDown(x + BELOW_HOME, z - BESIDE_HOME)
end

-- Called when the player is on the island. Then shows what the player wants to see there, if there is something.
local function arrive(home)
    lookAtHome(home)
    if errand then errand() end
    errand = nil
end

function Map:GoHome()
    if not Land.city then return end
    errand = nil
    local isAbove = Views.IsIn(Views.WORLD)
    Views.Show(Views.ISLAND)
    if not Land.IsStaying() then return Land.Visit(false) end
    local home = Land.Home()
    if not home then return end
    -- From the global map, this leads down to the player's troops. On the island the camera keeps its height.
    if isAbove then lookAtHome(home) else Eye.Show(Land.PlaceOf(home)) end
end

-- Called when another map is shown. It lies elsewhere in the world, so the camera has to move there.
function Land.OnCity()
    if not shown then return end
    Views.Enter()
    shown:ShowPlace()
    local home = Land.Home()
    if home and Land.IsIsland() then arrive(home)
    else
        if not Land.IsIsland() then
            -- In the mines the player cannot give orders to the troops on the island.
            Cards.Close()
            Eye.SetHeight(ABOVE_MINES)
        end
        local minX, minZ, maxX, maxZ = LuaAssistantAreaUtil.GetCurrentMapBounds()
        Eye.Show((minX + maxX) / 2, (minZ + maxZ) / 2, true)
    end
    -- While the player's home is not known, the server is still describing the map, and OnComplete follows.
    if home then Arrival.Complete(Views.Prepare) end
end

function Land.OnComplete()
    if shown then Arrival.Complete(Views.Prepare) end
end

-- Shows news about an army or a village. A touch on the report leads there.
local function report(kind, army, village)
    local function lead()
        if not Land.IsStaying() then
            errand = lead
            return Land.Visit(false)
        end
        local x, z
        if village then x, z = Land.PlaceOf(village) else x, z = Armies.PlaceOf(army.side, army.id) end
        -- The army may have been defeated since.
        if not x then return end
        if Views.IsIn(Views.WORLD) then comeDown(x, z) else Eye.Show(x, z) end
        choose(army, village)
    end
    Panels.Open('Report', { kind = kind, name = (army or village).name, onTouch = lead })
end

function Land.OnNews(kind, village)
    if not shown then return end
    local isOwn = village.owner and village.owner.relation == War.Relation.own
    if kind == 'home' then arrive(village)
    elseif isOwn or kind == 'lost' then report(kind, nil, village)
    end
end

function War.OnArrived(army)
    if shown then report('arrived', army) end
end

Session.Hear('Refused', function(refusal)
    War.ForgetGoal()
    Panels.Open('Hint', Texts.Get(REFUSALS[refusal.reason]))
end)

local lastFight = -CALM

local function chooseMusic()
    local now, x, z = TimeStampUtil.GetCurrentTime(), Eye.Middle()
    for _, army in pairs(War.armies) do
        local armyX, armyZ = Armies.PlaceOf(army.side, army.id)
        if army.state == War.State.fighting and armyX and (armyX - x) ^ 2 + (armyZ - z) ^ 2 < BATTLE_RADIUS ^ 2 then lastFight = now end
    end
    Music.Play(now - lastFight < CALM and 'battle' or 'map')
end

-- Called now and then for everything that changes without a message.
local function tick()
    if shown and Land.city then
        shown:ShowPlace()
        -- From the global map the player cannot give orders.
        if Views.IsIn(Views.WORLD) then Cards.Close() end
        Cards.MakeRoom()
        chooseMusic()
        War.LookAround()
    end
    LuaAssistantCommonUtil.CallDelay(tick, 0.3)
end
tick()

return Map

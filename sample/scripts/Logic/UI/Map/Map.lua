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
local TROOP_RADIUS = 4
local TROOP_RADIUS_BY_HEIGHT = 0.05
local VILLAGE_RADIUS = 15

-- Height of the camera over the player's troops, from which every figure is visible.
local NEAR_HEIGHT = 52
-- Distance from the player's village to the place at which the player looks first.
local HOME_OFFSET_X = 4
local HOME_OFFSET_Z = -15

-- Height from which the player sees the mines together with the way that leads to them.
local MINES_HEIGHT = 110

-- Two touches within this time in seconds, and within this distance in pixels, are a double click.
local DOUBLE_CLICK_TIME = 0.35
local DOUBLE_CLICK_DISTANCE = 40

-- The music changes when there is a fight within this distance of the place in the middle of the picture, in units of the world.
local BATTLE_RADIUS = 40
-- Seconds after the fight until the music changes back.
local BATTLE_MUSIC_TIME = 6

-- Seconds between two updates of everything for which no message arrives, such as the name of the place at which the player looks.
local UPDATE_INTERVAL = 0.3

-- The keys of the texts for refused orders, by the server's number for the reason.
local REFUSALS = { 'Refused', 'RefusedNoWay', 'RefusedAllKnown' }

local Map = Panel.Extend {}
Map.isRaised = false

-- The panel while it is open.
local currentPanel
-- A function that shows what the player wants to see after the return to the island, or nil.
local showAfterReturn

-- Forgets what the server has told about the map, and closes the panels that show it.
local function forget()
    Cards.Close()
    Panels.Close 'Report'
    showAfterReturn = nil
    War.Clear()
    Land.Clear()
end

-- Returns a function that shows again what the player sees now. After a lost connection, this function is called as soon as the server has
-- described the map again.
local function createViewRestorer()
    -- The player has no home until the server has described the map. If the connection is lost again before that, keep the earlier
    -- function.
    if not Land.Home() then return showAfterReturn end
    if Land.wantsMines then return function() Land.Visit(true) end end
    -- The player was on the way from the mines back to the island. A new visit begins there anyway, so there is nothing to restore.
    if not Land.IsIsland() then return nil end
    local view = Views.current
    local height = Eye.Height()
    local x, z = Eye.Middle()
    return function()
        Views.Show(view)
        Eye.SetHeight(height)
        Eye.Show(x, z, true)
    end
end

-- Asks the server for the map. Called when the map's scene is loaded, and when the player is connected again.
local function enterMap()
    if not Panels.IsOpen 'Map' then return end
    MapMgr.Instance:CreateMapArea()
    if not World.Shown() then return end
    local restoreView = createViewRestorer()
    forget()
    showAfterReturn = restoreView
    Session.Ask 'EnterMap'
end

World2D.OnWorldLoaded = World2D.OnWorldLoaded + enterMap

function Map:OnInit()
    Panel.OnInit(self)
    Cards.OnClick(self, 'Lobby', self.OnBack)
    Cards.OnClick(self, 'Home', self.GoHome)
    Session.Listen(self, function(what)
        if what == 'player' then enterMap() end
        if what == 'stores' then self:ShowStores() end
    end)
end

function Map:OnOpen()
    Panel.OnOpen(self)
    self:ShowStores()
    if currentPanel then return end
    currentPanel = self
    Cards.map = self
    Eye.OnTouch = Map.Choose
    Music.Play 'map'
    Armies.Prepare()
    Arrival.Begin(SCENE)
end

function Map:OnClose()
    if not currentPanel then return end
    currentPanel = nil
    Cards.map = nil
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
    for i, kind in ipairs { 'supplies', 'fuel', 'steel' } do
        self.View.Stores[i].text = Texts.Number(Session.stores[kind])
    end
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
    local nearest
    local smallestDistance = TROOP_RADIUS + Eye.Height() * TROOP_RADIUS_BY_HEIGHT
    for _, army in pairs(War.armies) do
        local armyX, armyZ = Armies.PlaceOf(army.side, army.id)
        if army.isSeen and armyX then
            local distance = math.sqrt((armyX - x) ^ 2 + (armyZ - z) ^ 2)
            if distance < smallestDistance then
                nearest = army
                smallestDistance = distance
            end
        end
    end
    return nearest
end

-- Returns the army and the village that the player has touched. Signs and names are checked first, because they stand in front of
-- everything else.
local function findAt(x, z, touch)
    local unitOfSign = HeadBarUpdateManager.Instance:GetUnitAt(touch)
    local villageOfName = Names.At(touch)
    if unitOfSign then return War.armies[unitOfSign.uniqueId] end
    if villageOfName then return nil, Land.villages[villageOfName] end
    local village, distance = Land.Nearest(x, z)
    local isInVillage = distance and distance <= VILLAGE_RADIUS
    return troopAt(x, z), isInVillage and village or nil
end

-- Opens the card of a troop of the player or of a village, and marks the army.
local function choose(army, village)
    if army and army.owner.relation == War.Relation.own then
        Cards.Open('Troop', army)
    elseif village and not army then
        Cards.Open('Village', village)
    else
        Cards.Close()
    end
    -- Select the army last, because a troop's card that closes also ends the selection.
    War.Select(army)
end

-- The point of the screen where the player has just touched a target.
local targetTouch

-- Called when the player touches the map.
function Map.Choose(x, z, touch)
    if not Land.city or not Land.IsIsland() then return end
    -- The second touch of a double click on a target chooses nothing.
    if targetTouch then
        local distance = math.abs(touch.x - targetTouch.x) + math.abs(touch.y - targetTouch.y)
        if distance < DOUBLE_CLICK_DISTANCE then return end
    end
    local army, village = findAt(x, z, touch)
    if not War.chooseTarget then return choose(army, village) end
    -- A name plate hangs beside its village. A touch on the plate means the village, not the ground behind the plate.
    if village and Names.At(touch) then x, z = Land.PlaceOf(village) end
    War.chooseTarget(x, z, army, village)
    local isTargetChosen = not War.chooseTarget
    targetTouch = isTargetChosen and touch or nil
    LuaAssistantCommonUtil.CallDelay(function() targetTouch = nil end, DOUBLE_CLICK_TIME)
end

-- Shows a place on the island from near, so that the player sees every figure.
local function showFromNear(x, z)
    Views.Show(Views.ISLAND)
    Eye.SetHeight(NEAR_HEIGHT)
    Eye.Show(x, z, true)
    -- While the camera is far away, the client leaves out some effects of armies. So tell it now that the camera is near, and not in the
    -- next frame. Otherwise armies that appear in this frame lack these effects.
    Zoom.Step()
end

-- Shows the place between the player's village and the river, where the player's troops meet the enemy.
local function lookAtHome(village)
    local x, z = Land.PlaceOf(village)
    showFromNear(x + HOME_OFFSET_X, z + HOME_OFFSET_Z)
end

-- Called when the player has come to the island. Shows the player's home, or the place for which the player has returned.
local function arrive(home)
    lookAtHome(home)
    if showAfterReturn then showAfterReturn() end
    showAfterReturn = nil
end

function Map:GoHome()
    if not Land.city then return end
    showAfterReturn = nil
    local wasInWorld = Views.IsIn(Views.WORLD)
    Views.Show(Views.ISLAND)
    if not Land.IsStaying() then return Land.Visit(false) end
    local home = Land.Home()
    if not home then return end
    -- Coming from the global map, the camera moves down to the player's troops. On the island, it keeps its height.
    if wasInWorld then
        lookAtHome(home)
    else
        Eye.Show(Land.PlaceOf(home))
    end
end

-- Called when another map is shown. It lies elsewhere in the world, so the camera has to move there.
function Land.OnCity()
    if not currentPanel then return end
    Views.Enter()
    currentPanel:ShowPlace()
    local home = Land.Home()
    if home and Land.IsIsland() then
        arrive(home)
    else
        if not Land.IsIsland() then
            -- In the mines the player cannot give orders to the troops on the island, so close their cards.
            Cards.Close()
            Eye.SetHeight(MINES_HEIGHT)
        end
        local minX, minZ, maxX, maxZ = LuaAssistantAreaUtil.GetCurrentMapBounds()
        Eye.Show((minX + maxX) / 2, (minZ + maxZ) / 2, true)
    end
    -- Without a home the server is still describing the map. Land.OnComplete then completes the arrival later.
    if home then Arrival.Complete(Views.Prepare) end
end

function Land.OnComplete()
    if currentPanel then Arrival.Complete(Views.Prepare) end
end

-- Shows news about an army or a village. A touch on the report leads there.
local function report(kind, army, village)
    local function showPlace()
        if not Land.IsStaying() then
            showAfterReturn = showPlace
            return Land.Visit(false)
        end
        local x, z
        if village then
            x, z = Land.PlaceOf(village)
        else
            x, z = Armies.PlaceOf(army.side, army.id)
        end
        -- The army may have been defeated since.
        if not x then return end
        if Views.IsIn(Views.WORLD) then
            showFromNear(x, z)
        else
            Eye.Show(x, z)
        end
        choose(army, village)
    end
    Panels.Open('Report', { kind = kind, name = (army or village).name, onTouch = showPlace })
end

function Land.OnNews(kind, village)
    if not currentPanel then return end
    local isOwn = village.owner and village.owner.relation == War.Relation.own
    if kind == 'home' then
        arrive(village)
    elseif isOwn or kind == 'lost' then
        report(kind, nil, village)
    end
end

function War.OnArrived(army)
    if currentPanel then report('arrived', army) end
end

Session.Hear('Refused', function(refusal)
    War.ForgetGoal()
    Panels.Open('Hint', Texts.Get(REFUSALS[refusal.reason]))
end)

-- The last time at which a fight was near to the middle of the picture.
local lastFightTime = -BATTLE_MUSIC_TIME

local function chooseMusic()
    local now = TimeStampUtil.GetCurrentTime()
    local x, z = Eye.Middle()
    for _, army in pairs(War.armies) do
        local armyX, armyZ = Armies.PlaceOf(army.side, army.id)
        if army.state == War.State.fighting and armyX then
            local squaredDistance = (armyX - x) ^ 2 + (armyZ - z) ^ 2
            if squaredDistance < BATTLE_RADIUS ^ 2 then lastFightTime = now end
        end
    end
    local isBattle = now - lastFightTime < BATTLE_MUSIC_TIME
    Music.Play(isBattle and 'battle' or 'map')
end

-- Called every UPDATE_INTERVAL for everything that changes without a message.
local function updateRegularly()
    if currentPanel and Land.city then
        currentPanel:ShowPlace()
        -- On the global map the player cannot give orders, so close the cards.
        if Views.IsIn(Views.WORLD) then Cards.Close() end
        Cards.MakeRoom()
        chooseMusic()
        War.LookAround()
    end
    LuaAssistantCommonUtil.CallDelay(updateRegularly, UPDATE_INTERVAL)
end
updateRegularly()

return Map

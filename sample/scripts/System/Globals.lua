-- Global tables and functions that the client calls by their names, in addition to LuaMainLoop.
local Armies = require 'Logic.Armies'
local Avatars = require 'Logic.Avatars'
local BuildingSign = require 'Logic.BuildingSign'
local Chat = require 'Logic.Chat'
local Panels = require 'Logic.UI.Panels'
local Services = require 'Logic.Services'
local Session = require 'Logic.Session'
local Views = require 'Logic.Maps.Views'
local World = require 'Logic.World'

-- Receives those reports of the client that this game does not need.
local function ignore() end

luaEntityAdminInst = {
    LuaPanelUtil = require 'Logic.UI.LuaPanelUtil',
    SelfPlayerDataUtil = {
        GetSelfPlayerId = function() return Session.player.id end,
        GetSelfCityId = function() return 0 end,
    },
    MapUtil = { SetHexWorld = World.Set },
    ClientMsgUtil = {
        TrigEvtAddLocalNotification = Services.OnAway,
        TrigEvtCheckCameraMode = Views.IsIn,
        TrigCSharpTroopDeadNotify = Armies.OnTroopDead,
        TrigEvtTroopUnitDead = ignore,
        TrigEvtBattleHint = ignore,
        TrigEvtArtilleryEntrenchment = ignore,
        TrigEvtRemoveCombatBuildingUI = BuildingSign.Remove,
    },
    MapArmyUtil = { OnMapArmyHeadBarStatusChanged = ignore },
    ViewCommonUtil = { JumpMapExpAddFromCS = ignore },
    MovrinSDKUtil = { ChatCallBack = Chat.OnCallBack },
    DataConfigCacheUtil = require 'Logic.Config.DataConfigCacheUtil',
    DataConfigUtil = require 'Logic.Config.DataConfigUtil',
    SimBattleUtil = require 'Logic.Simulator',
    HeadIconAvatarUtil = Avatars,
    -- Functions that a button inside of a text can call.
    RichTextCallbackUtil = { CollectSupplies = Session.Collect },
}

luaProtocalDataMgr = { HandleMsg = Session.HandleMessage }

LuaAndroidHelper = { OnBackPressed = Panels.Back }

-- The client stores its log levels in the metatable of this table.
UserSettings = setmetatable({}, { _metaData = {} })

-- The developer console passes each entered line to Execute.
DebugMgr = {
    Execute = function(text)
        local run, syntaxError = load(text, 'console')
        if not run then return DebugUtil.LogE(syntaxError) end
        local result = run()
        DebugUtil.LogI(tostring(result))
    end,
}

-- Script fixes that the client has downloaded: a function for each panel to fix, by the panel's name. The function gets the panel's class
-- and may change it or return another one.
local fixes = {}
function SetLuaHotfixMgr(downloadedFixes) fixes = downloadedFixes end
function LuaHotfixUi(panel, name)
    local fix = fixes[name]
    return fix and fix(panel) or panel
end

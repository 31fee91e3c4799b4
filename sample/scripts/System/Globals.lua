-- The tables through which the client reaches the scripts, besides LuaMainLoop.
local Armies = require 'Logic.Armies'
local Avatars = require 'Logic.Avatars'
local BuildingSign = require 'Logic.BuildingSign'
local Chat = require 'Logic.Chat'
local Panels = require 'Logic.UI.Panels'
local Services = require 'Logic.Services'
local Session = require 'Logic.Session'
local Views = require 'Logic.Maps.Views'
local World = require 'Logic.World'

-- The client reports more of a battle than this game makes use of.
local function ignore() end

luaEntityAdminInst = {
    LuaPanelUtil = require 'Logic.UI.LuaPanelUtil',
    SelfPlayerDataUtil = {
        GetSelfPlayerId = function() return Session.player.id end,
        GetSelfCityId = function() return 0 end,
    },
    MapUtil = { SetHexWorld = World.Set },
    ClientMsgUtil = {
        TrigEvtAddLocalNotification = Services.OnAway, TrigEvtCheckCameraMode = Views.IsIn, TrigCSharpTroopDeadNotify = Armies.OnTroopDead,
        TrigEvtTroopUnitDead = ignore, TrigEvtBattleHint = ignore, TrigEvtArtilleryEntrenchment = ignore, TrigEvtRemoveCombatBuildingUI = BuildingSign.Remove,
    },
    MapArmyUtil = { OnMapArmyHeadBarStatusChanged = ignore },
    ViewCommonUtil = { JumpMapExpAddFromCS = ignore },
    MovrinSDKUtil = { ChatCallBack = Chat.OnCallBack },
    DataConfigCacheUtil = require 'Logic.Config.DataConfigCacheUtil',
    DataConfigUtil = require 'Logic.Config.DataConfigUtil',
    SimBattleUtil = require 'Logic.Simulator',
    HeadIconAvatarUtil = Avatars,
    -- what the buttons in texts may do
    RichTextCallbackUtil = { CollectSupplies = Session.Collect },
}

luaProtocalDataMgr = { HandleMsg = Session.HandleMessage }

LuaAndroidHelper = { OnBackPressed = Panels.Back }

-- The client keeps the levels of its log here.
UserSettings = setmetatable({}, { _metaData = {} })

-- The developers' console sends its lines here.
DebugMgr = {
    Execute = function(text)
        local run, problem = load(text, 'console')
        if not run then return DebugUtil.LogE(problem) end
        DebugUtil.LogI(tostring((run())))
    end,
}

-- A fix that came over the network: a table of functions by panel, each of which may replace some of the panel's own.
local fixes = {}
function SetLuaHotfixMgr(table) fixes = table end
function LuaHotfixUi(panel, name)
    local fix = fixes[name]
    return fix and fix(panel) or panel
end

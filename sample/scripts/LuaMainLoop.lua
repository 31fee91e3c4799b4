-- The client runs this script first. It then calls the functions of the table LuaMainLoop by their names.
require 'System.Globals'
local Armies = require 'Logic.Armies'
local Buildings = require 'Logic.Buildings'
local Events = require 'Logic.UI.Events'
local Eye = require 'Logic.Maps.Eye'
local Panels = require 'Logic.UI.Panels'
local Services = require 'Logic.Services'
local Session = require 'Logic.Session'
local Signs = require 'Logic.Signs'
local Tasks = require 'Utils.Tasks'
local Texts = require 'Utils.Texts'
local War = require 'Logic.War'
local Zoom = require 'Logic.Zoom'

LuaMainLoop = {
    OnTriggerUIEvent = Events.Trigger,
    OnDisposeUIEvent = Events.Dispose,
    OnConnectSuccess = Session.OnConnected,
    OnDisconnect = Session.OnDisconnected,
    OnPCInitOssData = Session.Login,
    OnGMLogin = Session.LoginAsDeveloper,
}

-- Functions for the start, in the order in which the client calls them.

function LuaMainLoop.SetupZorabEnvironment(mainLoop, platform)
    LuaMainLoop.object = mainLoop
    LuaMainLoop.platform = platform
end

function LuaMainLoop.InitLuaEnvironment() Texts.ReadLanguage() end
function LuaMainLoop.BindNetMgr(netManager) Session.Bind(netManager) end

function LuaMainLoop.InitLuaTable()
    Panels.Register()
    luaEntityAdminInst.DataConfigCacheUtil.BringHurtPoints()
end

function LuaMainLoop.OnInitComplete()
    Signs.SetUp()
    LuaAssistantCommonUtil.ToggleQualitySetting()
    -- A developer scene runs without a MainLoop: there is no version to report and no server with script fixes.
    if not MainLoop.Instance then return end
    LuaAssistantCommonUtil.SetOssAppVersion(MainLoop.Instance.version:match '[%d.]+')
    -- Download the script fixes that were published since the last content update.
    MainLoop.Instance:LuaHotfix()
end

-- Called only when content updates are switched off. Does nothing, because OnVersionUpdateFinish follows in any case.
function LuaMainLoop.ShowLogin() end

-- Called when the content is up to date. A player who was logged in before a restart is logged in again.
function LuaMainLoop.OnVersionUpdateFinish(account, _, isDesktop)
    LuaAssistantCommonUtil.CloseLoadingPanel()
    if isDesktop and account == '' then return Panels.Open 'Login' end
    Panels.Open 'Start'
    -- On a desktop the account may be followed by a colon and a note of the player, which the server does not need.
    local accountWithoutNote = isDesktop and account:match '[^:]*' or account
    Session.WaitForAccount(accountWithoutNote)
end

-- On a mobile device, the platform reports here that the player has changed or linked the account.

function LuaMainLoop.OnOVKSwitchSuccess(account) Session.Login(account) end
function LuaMainLoop.OnOVKSwitchFailed() Panels.Open('Hint', Texts.Get 'AccountFailed') end
function LuaMainLoop.OnOVKBindSuccess() Panels.Open('Hint', Texts.Get 'AccountBound') end
function LuaMainLoop.OnOVKBindFailed() Panels.Open('Hint', Texts.Get 'AccountFailed') end
function LuaMainLoop.OnGetGoogleAid() end
LuaMainLoop.OnGetUnreadMsg = Services.OnUnread

-- Events of the application.

function LuaMainLoop.OnApplicationPause(isPaused)
    if not isPaused then Services.OnBack() end
end
function LuaMainLoop.OnApplicationFocus(isFocused)
    if isFocused then Services.OnBack() end
end
function LuaMainLoop.OnApplicationQuit() Session.Leave() end

function LuaMainLoop.OnRestart()
    Session.Leave()
    Panels.CloseAll()
    -- The scripts still run for a moment, and the platform may still report something. No panel may open for that any more.
    Panels.Open = function() end
    -- Only these scripts know the ruins on the map, so remove them before the scripts end.
    War.Clear()
end

function LuaMainLoop.CollectMemoryImmediately() collectgarbage() end

-- The world map reports here what it has loaded. The game does not use these reports yet.

function LuaMainLoop.OnAssetLoad() end
function LuaMainLoop.OnMapLoaded() end
function LuaMainLoop.OnMapUnloaded() end

-- Called once per frame.
function Update(delta)
    Eye.Step(delta)
    Zoom.Step()
    Armies.Step(delta)
    Buildings.Step()
    Tasks.Step()
end
function LateUpdate() Eye.StepLate() end

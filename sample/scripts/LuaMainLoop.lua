-- The client runs this script first, and calls the functions of its table by their names.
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

-- Set-up, in the order of the calls.

function LuaMainLoop.SetupZorabEnvironment(mainLoop, platform)
    LuaMainLoop.object, LuaMainLoop.platform = mainLoop, platform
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
    -- the developers' scene has no version and no server
    if not MainLoop.Instance then return end
    LuaAssistantCommonUtil.SetOssAppVersion(MainLoop.Instance.version:match '[%d.]+')
    -- what was found wrong since the last update comes from the server
    MainLoop.Instance:LuaHotfix()
end

-- Only where no content update is set up; the login follows in any case.
function LuaMainLoop.ShowLogin() end

-- The content is up to date. Who was logged in before a restart goes on playing.
function LuaMainLoop.OnVersionUpdateFinish(account, _, isDesktop)
    LuaAssistantCommonUtil.CloseLoadingPanel()
    if isDesktop and account == '' then return Panels.Open 'Login' end
    Panels.Open 'Start'
    -- on a desktop a colon and the player's own note follow it
    Session.WaitForAccount(isDesktop and account:match '[^:]*' or account)
end

-- The player's account, on a device.

function LuaMainLoop.OnOVKSwitchSuccess(account) Session.Login(account) end
function LuaMainLoop.OnOVKSwitchFailed() Panels.Open('Hint', Texts.Get 'AccountFailed') end
function LuaMainLoop.OnOVKBindSuccess() Panels.Open('Hint', Texts.Get 'AccountBound') end
function LuaMainLoop.OnOVKBindFailed() Panels.Open('Hint', Texts.Get 'AccountFailed') end
function LuaMainLoop.OnGetGoogleAid() end
LuaMainLoop.OnGetUnreadMsg = Services.OnUnread

-- What happens to the application.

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
    -- these scripts go on for a moment, and the platform may still tell them something
    Panels.Open = function() end
    -- nobody else knows of ruins
    War.Clear()
end

function LuaMainLoop.CollectMemoryImmediately() collectgarbage() end

-- The world map tells what it has loaded; nothing here waits for it yet.

function LuaMainLoop.OnAssetLoad() end
function LuaMainLoop.OnMapLoaded() end
function LuaMainLoop.OnMapUnloaded() end

-- Every frame.
function Update(delta)
    Eye.Step(delta)
    Zoom.Step()
    Armies.Step(delta)
    Buildings.Step()
    Tasks.Step()
end
function LateUpdate() Eye.StepLate() end

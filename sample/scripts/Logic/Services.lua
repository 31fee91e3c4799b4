-- The services around the game: the account, the support, and reminders while the player is away.
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'

local MOMENT, HOUR, DAY = 3, 60 * 60, 24 * 60 * 60
local UNREAD = 'unread'
local SERVER = 1

local Services = {}

-- How many answers of the support wait for the player, also over a restart.
function Services.Unread() return Cookie.Get(UNREAD) or 0 end

function Services.OnUnread(count)
    Cookie.Set(UNREAD, count)
    Session.Changed 'support'
end

function Services.AskSupport() LuaAssistantMovrinSDKUtil.ShowCustomerServiceConversation(nil, 'Settings') end

function Services.ChangeAccount() LuaAssistantMovrinSDKUtil.SwitchOrBindAccount() end

local function remind(seconds) LuaAssistantPushUtil.AddLocalNotification(Texts.Get 'ReminderText', Texts.Get 'Depot', seconds) end

-- Shows what a reminder looks like.
function Services.TryReminder() remind(MOMENT) end

local isAway = false

-- The player looks away: the device reminds of the game soon, and the push service the day after.
function Services.OnAway()
    isAway = true
    remind(HOUR)
    LuaAssistantPushUtil.AddScheduleNotification(Texts.Get 'ReminderText', Texts.Get 'Depot', DAY, 'depot')
end

-- The client takes back the device's reminder, but not that of the push service: each absence would leave another one there.
function Services.OnBack()
    if isAway then LuaAssistantPushUtil.ClearAllScheduleNotification() end
    isAway = false
end

Session.Listen(Services, function(what)
    if what ~= 'player' then return end
    LuaAssistantPushUtil.ClearAllScheduleNotification()
    -- for the reports of errors
    DebugUtil.SetPlayerId(Session.player.id)
    DebugUtil.SetServerId(SERVER)
end)

return Services

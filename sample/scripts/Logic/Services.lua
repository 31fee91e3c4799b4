-- The services around the game: the account, the customer support, and reminders for a player who is away.
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'

-- Times after which a reminder appears, in seconds.
local MOMENT = 3
local HOUR = 60 * 60
local DAY = 24 * 60 * 60

local UNREAD_KEY = 'unread'
local SERVER = 1

local Services = {}

-- Returns how many answers of the support the player has not read. The number is kept over a restart.
function Services.Unread() return Cookie.Get(UNREAD_KEY) or 0 end

function Services.OnUnread(count)
    Cookie.Set(UNREAD_KEY, count)
    Session.Changed 'support'
end

function Services.AskSupport() LuaAssistantMovrinSDKUtil.ShowCustomerServiceConversation(nil, 'Settings') end

function Services.ChangeAccount() LuaAssistantMovrinSDKUtil.SwitchOrBindAccount() end

local function remind(seconds) LuaAssistantPushUtil.AddLocalNotification(Texts.Get 'ReminderText', Texts.Get 'Depot', seconds) end

-- Shows a reminder after a moment, so that the player sees what it looks like.
function Services.TryReminder() remind(MOMENT) end

local isAway = false

-- Called when the player leaves the game. The device shows a reminder after an hour, the push service after a day.
function Services.OnAway()
    isAway = true
    remind(HOUR)
    LuaAssistantPushUtil.AddScheduleNotification(Texts.Get 'ReminderText', Texts.Get 'Depot', DAY, 'depot')
end

-- Called when the player comes back. The client itself removes the reminder of the device, but not the reminder of the push
-- service. Remove the service's reminder here. Otherwise each absence would add another one.
function Services.OnBack()
    if isAway then LuaAssistantPushUtil.ClearAllScheduleNotification() end
    isAway = false
end

Session.Listen(Services, function(what)
    if what ~= 'player' then return end
    LuaAssistantPushUtil.ClearAllScheduleNotification()
    -- Error reports contain the ids of the player and the server.
    DebugUtil.SetPlayerId(Session.player.id)
    DebugUtil.SetServerId(SERVER)
end)

return Services

-- The first screen of the game. It shows who the player is and what the player owns, and leads to all other screens.
local Chat = require 'Logic.Chat'
local Music = require 'Logic.Music'
local News = require 'GameData.News'
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'
local Services = require 'Logic.Services'
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'

-- The lobby shows the player's supplies as stars.
local SUPPLIES_PER_STAR = 4500
-- Number of steps in which a star is filled.
local STEPS_PER_STAR = 3
local MOST_STARS = 10

-- The marks between thousands in the different languages: a comma, a full stop and a narrow space.
local MARKS = { ',', '.', '\226\128\175' }

local NEWS_SIZE = 31
local NEWS_COLOR = 'F1EBDCFF'

local Lobby = Panel.Extend {
    MapLabel = 'Map',
    DepotTitle = 'Depot',
    CollectLabel = 'Collect',
    CommandersLabel = 'Commanders',
    MessagesLabel = 'Messages',
    SettingsLabel = 'Settings',
}

function Lobby:OnInit()
    Panel.OnInit(self)
    self:OnClick('Collect', Session.Collect)
    self:OnClick('Messages', Chat.Open)
    for _, name in ipairs { 'Map', 'Commanders', 'Settings' } do
        self:OnClick(name, function() Panels.Open(name) end)
    end
    Session.Listen(self, function() self:Show() end)
end

function Lobby:OnOpen()
    Panel.OnOpen(self)
    self.View.MapRow:SetLayOut()
    self.View.CollectRow:SetLayOut()
    LuaAssistantCommonUtil.SetServicePanelActive(false)
    Music.Play 'lobby'
    self.View.NewsTitle.text = Texts.Pick(News.Title)
    self.View.NewsText:SetText(Texts.Pick(News.Text), NEWS_SIZE, NEWS_COLOR)
    self.stars = nil
    self:Show()
end

function Lobby:ShowStars()
    local steps = math.floor(Session.stores.supplies / SUPPLIES_PER_STAR * STEPS_PER_STAR)
    steps = math.min(steps, MOST_STARS * STEPS_PER_STAR)
    local stars = math.floor(steps / STEPS_PER_STAR)
    self.View.Stars:SetStars(stars, steps % STEPS_PER_STAR)
    self.View.Stars:RepositionLeft()
    local hasNewStar = self.stars and stars > self.stars
    -- Play the sound once (false). The client does not use the last number.
    if hasNewStar then AudioManager.Instance:Play2D('event:/UI/UI_star', false, 1) end
    self.stars = stars
end

function Lobby:Show()
    local view, player, stores = self.View, Session.player, Session.stores
    view.Name.text = player.name
    view.Number.text = Texts.Get('PlayerNumber', player.id)
    self:ShowStars()
    for i, kind in ipairs { 'supplies', 'fuel', 'steel' } do view.Stores[i].text = Texts.Number(stores[kind]) end

    -- The number in the depot is drawn with pictures. For each mark between thousands there is a widget, which draws its mark in place of a
    -- comma. Only the widget with the mark of the current language shows the number.
    local waiting = Texts.Number(stores.waiting):gsub('%D+', ',')
    for i, mark in ipairs(MARKS) do
        local isUsed = mark == Texts.Get 'ThousandsMark'
        LuaAssistantCommonUtil.SetNumSpriteValue(view.Waiting[i], isUsed and waiting or '')
    end

    local latestMessage = Chat.said[1]
    view.Latest.text = latestMessage and latestMessage.name .. ': ' .. latestMessage.text or Texts.Get 'NothingSaid'
    view.SettingsDot.alpha = Services.Unread() > 0 and 1 or 0
end

return Lobby

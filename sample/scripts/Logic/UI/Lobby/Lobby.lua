-- The first screen of the game. It shows who the player is and what the player owns, and leads to all other screens.
local Chat = require 'Logic.Chat'
local Music = require 'Logic.Music'
local News = require 'GameData.News'
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'
local Services = require 'Logic.Services'
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'

-- Supplies for one star, the steps in which a star fills, and the greatest number of stars.
local STAR, STEPS, MOST_STARS = 4500, 3, 10

-- The number in the depot is made of pictures, and the only mark between thousands that it can contain is the comma. So there is one widget
-- for each mark, and its picture for the comma shows that mark.
local MARKS = { ',', '.', '\226\128\175' }

local NEWS_SIZE, NEWS_COLOR = 31, 'F1EBDCFF'

local Lobby = Panel.Extend {
    MapLabel = 'Map', DepotTitle = 'Depot', CollectLabel = 'Collect',
    CommandersLabel = 'Commanders', MessagesLabel = 'Messages', SettingsLabel = 'Settings',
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
    local steps = math.min(math.floor(Session.stores.supplies / STAR * STEPS), MOST_STARS * STEPS)
    local stars = math.floor(steps / STEPS)
    self.View.Stars:SetStars(stars, steps % STEPS)
    self.View.Stars:RepositionLeft()
    if self.stars and stars > self.stars then AudioManager.Instance:Play2D('event:/UI/UI_star', false, 1) end
    self.stars = stars
end

function Lobby:Show()
    local view, player, stores = self.View, Session.player, Session.stores
    view.Name.text = player.name
    view.Number.text = Texts.Get('PlayerNumber', player.id)
    self:ShowStars()
    for i, kind in ipairs { 'supplies', 'fuel', 'steel' } do view.Stores[i].text = Texts.Number(stores[kind]) end
    local waiting = Texts.Number(stores.waiting):gsub('%D+', ',')
    for i, mark in ipairs(MARKS) do LuaAssistantCommonUtil.SetNumSpriteValue(view.Waiting[i], mark == Texts.Get 'ThousandsMark' and waiting or '') end
    local latest = Chat.said[1]
    view.Latest.text = latest and latest.name .. ': ' .. latest.text or Texts.Get 'NothingSaid'
    view.SettingsDot.alpha = Services.Unread() > 0 and 1 or 0
end

return Lobby

-- Shows news from another place on the map: { kind, name, onTouch }. A touch leads there.
local Cards = require 'Logic.UI.Map.Cards'
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'
local Texts = require 'Utils.Texts'

-- Seconds until the report closes by itself.
local SECONDS = 6

-- Colours of the icon, and of the mark beside it.
local GOOD = Color.New(0.949, 0.812, 0.478)
local GOOD_MARK = Color.New(0.886, 0.663, 0.231)
local BAD = Color.New(0.961, 0.557, 0.463)
local BAD_MARK = Color.New(0.761, 0.271, 0.176)

local KINDS = {
    attacked = { icon = 'IconAttack', color = BAD, mark = BAD_MARK, text = 'NewsAttacked' },
    lost = { icon = 'IconFlag', color = BAD, mark = BAD_MARK, text = 'NewsLost' },
    joined = { icon = 'IconFlag', color = GOOD, mark = GOOD_MARK, text = 'NewsJoined' },
    arrived = { icon = 'IconMarch', color = GOOD, mark = GOOD_MARK, text = 'NewsArrived' },
}

local Report = Panel.Extend {}

function Report:OnInit()
    Panel.OnInit(self)
    Cards.OnClick(self, 'Card', function()
        local news = self.news
        self:Close()
        news.onTouch()
    end)
end

function Report:OnOpen(news)
    Panel.OnOpen(self)
    self.news = news
    self.isRaised = nil
    Cards.report = self
    local kind = KINDS[news.kind]
    local view = self.View
    view.Icon.spriteName = kind.icon
    view.Icon.color = kind.color
    view.Mark.color = kind.mark
    view.Text.text = Texts.Get(kind.text, news.name)
    Cards.MakeRoom()
    Panels.Close(self.ltName, SECONDS)
end

function Report:OnClose() Cards.report = nil end

return Report

-- Shows news from another place on the map: { kind, name, onTouch }. A touch leads there.
local Cards = require 'Logic.UI.Map.Cards'
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'
local Texts = require 'Utils.Texts'

local SECONDS = 6
local GOLD, OWN = Color.New(0.949, 0.812, 0.478), Color.New(0.886, 0.663, 0.231)
local RED, ENEMY = Color.New(0.961, 0.557, 0.463), Color.New(0.761, 0.271, 0.176)

local KINDS = {
    attacked = { icon = 'IconAttack', color = RED, mark = ENEMY, text = 'NewsAttacked' },
    lost = { icon = 'IconFlag', color = RED, mark = ENEMY, text = 'NewsLost' },
    joined = { icon = 'IconFlag', color = GOLD, mark = OWN, text = 'NewsJoined' },
    arrived = { icon = 'IconMarch', color = GOLD, mark = OWN, text = 'NewsArrived' },
}

local Report = Panel.Extend {}

function Report:OnInit()
    Panel.OnInit(self)
    self:OnClick('Card', function()
        local news = self.news
        self:Close()
        news.onTouch()
    end)
end

function Report:OnOpen(news)
    Panel.OnOpen(self)
    self.news, self.isRaised, Cards.report = news, nil, self
    local kind, view = KINDS[news.kind], self.View
    view.Icon.spriteName, view.Icon.color, view.Mark.color = kind.icon, kind.color, kind.mark
    view.Text.text = Texts.Get(kind.text, news.name)
    Cards.MakeRoom()
    Panels.Close(self.ltName, SECONDS)
end

function Report:OnClose() Cards.report = nil end

return Report

-- The card of the chosen village: its owner, its state, and what the player can order there.
local Land = require 'Logic.Land'
local Cards = require 'Logic.UI.Map.Cards'
local Panel = require 'Logic.UI.Panel'
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'
local War = require 'Logic.War'

-- The badges, by the relation of the village's owner to the player.
local BADGES = { [0] = 'UI_BGSelf', 'UI_BGEnemy', 'UI_BGAlly', 'UI_BGNeutral' }

local GOLD = Color.New(0.949, 0.812, 0.478)
local AMBER = Color.New(1, 0.749, 0.318)
local RED = Color.New(0.961, 0.557, 0.463)
local STATES = {
    joined = { icon = 'IconFlag', color = GOLD, text = 'VillageJoined' },
    cutOff = { icon = 'IconCutOff', color = AMBER, text = 'VillageCutOff' },
    attacked = { icon = 'IconAttack', color = RED, text = 'VillageAttacked' },
}

local Village = Panel.Extend { ScoutLabel = 'Scout', GateLabel = 'Mines' }

function Village:OnInit()
    Panel.OnInit(self)
    self:OnClick('Scout', function() Session.Ask('Scout', { village = self.village.id }) end)
    self:OnClick('Gate', function()
        self:Close()
        Land.Visit(true)
    end)
end

function Village:OnOpen(village)
    Panel.OnOpen(self)
    self.village = village
    Land.OnChange = function(changed)
        if changed == self.village then self:Show() end
    end
    self:Show()
end

function Village:OnClose()
    self.village = nil
    Land.OnChange = function() end
    Cards.MakeRoom()
end

-- Returns nil if the village does not belong to the player and is not attacked.
local function stateOf(village)
    if village.attacker then return STATES.attacked end
    local isOwn = village.owner and village.owner.relation == War.Relation.own
    if not isOwn then return nil end
    return Land.IsCutOff(village) and STATES.cutOff or STATES.joined
end

function Village:Show()
    local village, view = self.village, self.View
    local owner = village.owner
    local state = stateOf(village)
    view.Side.spriteName = BADGES[owner and owner.relation or War.Relation.nobody]
    view.Level.text = tostring(village.level)
    view.Name.text = village.name
    view.Owner.text = owner and owner.name or Texts.Get 'Nobody'
    view.StateIcon.alpha = state and 1 or 0
    view.State.text = state and Texts.Get(state.text) or ''
    if state then
        view.StateIcon.spriteName = state.icon
        view.StateIcon.color = state.color
        view.State.color = state.color
    end
    -- The gate to the mines is at the player's home.
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(view.GateObject, village == Land.Home())
end

return Village

-- The card of the chosen troop: its state, and the orders for it. To march or attack, the player then touches a target on the map.
local ArmyKinds = require 'GameData.Armies'
local Cards = require 'Logic.UI.Map.Cards'
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'
local War = require 'Logic.War'
local World = require 'Logic.World'

-- The only kind of army that can dig in by an order.
local SOLDIERS = 1

-- The colours of the health bar. Each one is used up to a share of the troop's full health.
local HEALTH_COLOURS = {
    { upTo = 0.3, color = Color.New(0.761, 0.271, 0.176) },
    { upTo = 0.6, color = Color.New(0.949, 0.698, 0.2) },
    { upTo = 1, color = Color.New(0.922, 0.922, 0.922) },
}

local STATE_TEXTS = {
    [War.State.waiting] = 'TroopWaiting',
    [War.State.marching] = 'TroopMarching',
    [War.State.fighting] = 'TroopFighting',
    [War.State.retreating] = 'TroopRetreating',
    [War.State.dugIn] = 'TroopDugIn',
}

local Troop = Panel.Extend {
    MarchLabel = 'March',
    AttackLabel = 'Attack',
    RetreatLabel = 'Retreat',
    DigInLabel = 'DigIn',
    CancelLabel = 'Cancel',
}

function Troop:OnInit()
    Panel.OnInit(self)
    self:OnClick('March', function() self:AskTarget('IconMarch', 'ChooseMarch', self.March) end)
    self:OnClick('Attack', function() self:AskTarget('IconAttack', 'ChooseAttack', self.Attack) end)
    self:OnClick('Retreat', function() Session.Send('Retreat', { army = self.army.id }) end)
    self:OnClick('DigIn', function() Session.Send('DigIn', { army = self.army.id }) end)
    self:OnClick('Cancel', self.EndChoice)
end

function Troop:OnOpen(army)
    Panel.OnOpen(self)
    self.army = army
    War.OnChange = function(changed)
        if changed == self.army then self:Show() end
    end
    self:EndChoice()
    self:Show()
    self:Tick()
end

function Troop:OnClose()
    self.army = nil
    War.chooseTarget = nil
    War.OnChange = function() end
    War.Select(nil)
    Cards.MakeRoom()
end

-- If the player is choosing a target, the back key only ends this choice.
function Troop:OnBack()
    if not War.chooseTarget then return false end
    self:EndChoice()
    return true
end

-- Updates the card each second, because the remaining time changes.
function Troop:Tick()
    local army = self.army
    LuaAssistantCommonUtil.CallDelay(function()
        if not army or self.army ~= army then return end
        self:Show()
        self:Tick()
    end, 1)
end

function Troop:Show()
    local army, view = self.army, self.View
    -- The troop has been defeated, so there are no more orders for it.
    if not War.armies[army.id] then return Cards.CloseDefeated() end
    local hpLeft, livingCount = 0, 0
    for _, hp in ipairs(army.hps) do
        hpLeft = hpLeft + hp
        if hp > 0 then livingCount = livingCount + 1 end
    end
    local health = hpLeft / (army.hp * #army.hps)
    view.Kind.spriteName = ArmyKinds[army.kind].icon
    view.Name.text = army.name
    view.Health.value = health
    for _, step in ipairs(HEALTH_COLOURS) do
        if health <= step.upTo then
            view.HealthFill.color = step.color
            break
        end
    end
    view.Strength.text = Texts.Short(army.power * livingCount)

    local state = army.state
    local secondsLeft = math.max(0, (army.arrives or 0) - TimeStampUtil.GetCurrentTime())
    view.State.text = Texts.Get(STATE_TEXTS[state], ('%d:%02d'):format(secondsLeft / 60, secondsLeft % 60))

    local isRetreating = state == War.State.retreating
    local isMoving = state == War.State.marching or isRetreating
    local canDigIn = army.kind == SOLDIERS and not isMoving and state ~= War.State.dugIn
    -- In the order of the buttons: march, attack, retreat and dig in.
    local canGiveOrder = { true, not isRetreating, not isRetreating, canDigIn }
    for i, button in ipairs(view.Buttons) do button.isEnabled = canGiveOrder[i] end
end

-- Lets the player touch a target on the map, and then gives the order.
function Troop:AskTarget(icon, text, giveOrder)
    local view = self.View
    view.TargetIcon.spriteName = icon
    view.TargetText.text = Texts.Get(text)
    self:ShowChoice(true)
    War.chooseTarget = function(x, z, army, village)
        local isOrderGiven = giveOrder(self, x, z, army, village)
        if isOrderGiven then return self:EndChoice() end
        -- Only an attack can fail here, when there is no enemy at this place. Every order to march is sent, and the server may refuse it.
        Panels.Open('Hint', Texts.Get 'NothingToAttack')
    end
end

function Troop:ShowChoice(isChoosing)
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(self.View.Target, isChoosing)
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(self.View.Card, not isChoosing)
end

function Troop:EndChoice()
    War.chooseTarget = nil
    self:ShowChoice(false)
end

function Troop:March(x, z)
    local node = World.NodeAt(x, z)
    War.goals[self.army.id] = node
    Session.Send('March', { army = self.army.id, node = node })
    return true
end

-- Attacks an enemy, or a village of an enemy or of nobody. After any other touch the player can choose again.
function Troop:Attack(_, _, army, village)
    if army then
        if not War.IsFoe(army.owner) then return false end
        Session.Send('Attack', { army = self.army.id, target = army.id })
        return true
    end
    local isFoesVillage = village and (not village.owner or War.IsFoe(village.owner))
    if not isFoesVillage then return false end
    Session.Send('Storm', { army = self.army.id, village = village.id })
    return true
end

return Troop

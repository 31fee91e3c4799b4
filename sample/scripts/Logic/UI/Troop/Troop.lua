-- The card of the chosen troop: its state, and the orders for it. To march or attack, the player then touches a target on the map.
local ArmyKinds = require 'GameData.Armies'
local Cards = require 'Logic.UI.Map.Cards'
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'
local War = require 'Logic.War'
local World = require 'Logic.World'

local SOLDIERS = 1

-- The colour of the health bar, up to which share of the troop's health.
local HEALTH = { { 0.3, Color.New(0.761, 0.271, 0.176) }, { 0.6, Color.New(0.949, 0.698, 0.2) }, { 1, Color.New(0.922, 0.922, 0.922) } }

local STATES = {
    [War.State.waiting] = 'TroopWaiting', [War.State.marching] = 'TroopMarching', [War.State.fighting] = 'TroopFighting',
    [War.State.retreating] = 'TroopRetreating', [War.State.dugIn] = 'TroopDugIn',
}

local Troop = Panel.Extend {
    MarchLabel = 'March', AttackLabel = 'Attack', RetreatLabel = 'Retreat', DigInLabel = 'DigIn', CancelLabel = 'Cancel',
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
    if not War.armies[army.id] then return Panels.Close 'Troop' end
    local left, alive, state = 0, 0, army.state
    for _, hp in ipairs(army.hps) do left, alive = left + hp, alive + (hp > 0 and 1 or 0) end
    local share = left / (army.hp * #army.hps)
    view.Kind.spriteName = ArmyKinds[army.kind].icon
    view.Name.text = army.name
    view.Health.value = share
    for _, step in ipairs(HEALTH) do
        if share <= step[1] then
            view.HealthFill.color = step[2]
            break
        end
    end
    view.Strength.text = Texts.Short(army.power * alive)
    local seconds = math.max(0, (army.arrives or 0) - TimeStampUtil.GetCurrentTime())
    view.State.text = Texts.Get(STATES[state], ('%d:%02d'):format(seconds / 60, seconds % 60))
    local isMoving = state == War.State.marching or state == War.State.retreating
    local isPossible = { true, state ~= War.State.retreating, state ~= War.State.retreating, army.kind == SOLDIERS and not isMoving and state ~= War.State.dugIn }
    for i, button in ipairs(view.Buttons) do button.isEnabled = isPossible[i] end
end

-- Lets the player touch a target on the map, and then gives the order.
function Troop:AskTarget(icon, text, order)
    local view = self.View
    view.TargetIcon.spriteName, view.TargetText.text = icon, Texts.Get(text)
    self:ShowChoice(true)
    War.chooseTarget = function(x, z, army, village)
        if order(self, x, z, army, village) then self:EndChoice() end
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
    if army and War.IsFoe(army.owner) then Session.Send('Attack', { army = self.army.id, target = army.id })
    elseif village and not army and (not village.owner or War.IsFoe(village.owner)) then Session.Send('Storm', { army = self.army.id, village = village.id })
    else return false
    end
    return true
end

return Troop

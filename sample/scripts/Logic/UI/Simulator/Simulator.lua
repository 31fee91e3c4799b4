-- Lets developers put together two sides of up to five groups each, and shows which side would win.
local Levels = require 'GameData.Levels'
local Panel = require 'Logic.UI.Panel'
local Texts = require 'Utils.Texts'

-- Number of slots of each side. A slot holds a group of equal figures, or nothing.
local SLOTS = 5
-- Numbers of figures in each group from which developers choose.
local COUNTS = { 5, 10, 20, 40 }
local EMPTY_SLOT = 0
local FIRST_LEVEL = 1

local Simulator = Panel.Extend {
    Title = 'Simulator',
    AttackTitle = 'Attackers',
    DefendTitle = 'Defenders',
    FightLabel = 'Fight',
}

-- Returns what all figures of a side cost, as a single sum of all kinds of prices.
local function priceOf(slots, templates, figureCount)
    local sum = 0
    for _, templateNumber in ipairs(slots) do
        local template = templates[templateNumber]
        if template then
            local levels = Levels[tonumber(template.armyId)]
            local row = levels[template.lv] or levels[FIRST_LEVEL]
            for _, price in pairs(row.prices) do sum = sum + price * figureCount end
        end
    end
    return sum
end

-- For each side, the kind of army in each of its slots, where 0 is an empty slot. The simulator has one template for each kind, in the same
-- order.
local chosen = { attack = { 1, 1, 3, 0, 0 }, defend = { 2, 0, 0, 0, 0 } }

-- The level of all armies, and the index in COUNTS of the chosen number of figures.
local level = 1
local countIndex = 2

function Simulator:OnInit()
    Panel.OnInit(self)
    for _, side in ipairs { 'attack', 'defend' } do
        for i, object in ipairs(self.View[side]) do
            local slot = LuaAssistantCommonUtil.GetLuaBehaviourTable(object)
            slot:OnClick(function() self:ChooseNext(side, i) end)
        end
    end
    self:OnClick('Level', self.ChooseLevel)
    self:OnClick('Count', self.ChooseCount)
    self:OnClick('Fight', self.Fight)
end

function Simulator:OnOpen()
    Panel.OnOpen(self)
    -- The simulator needs a template for each kind of army. It keeps its templates when the panel closes, so add only the missing ones.
    local sim = SimMgr.Instance
    local kindCount = 0
    for _ in pairs(Levels) do kindCount = kindCount + 1 end
    for _ = #sim.SimDatas + 1, kindCount do sim:AddNewSim() end
    self:Prepare()
end

function Simulator:ChooseNext(side, slot)
    local slots = chosen[side]
    local isLastTemplate = slots[slot] == #SimMgr.Instance.SimDatas
    slots[slot] = isLastTemplate and EMPTY_SLOT or slots[slot] + 1
    self:Prepare()
end

function Simulator:ChooseLevel()
    level = level % #Levels[1] + 1
    self:Prepare()
end

function Simulator:ChooseCount()
    countIndex = countIndex % #COUNTS + 1
    self:Prepare()
end

-- Fills the templates with the values of the chosen level, and shows both sides before their fight.
function Simulator:Prepare()
    local sim, view = SimMgr.Instance, self.View
    for _, template in ipairs(sim.SimDatas) do template.lv = level end
    sim:LuaUpdateSimDatas()
    local figureCount = COUNTS[countIndex]
    view.LevelLabel.text = Texts.Get('LevelOfAll', level)
    view.CountLabel.text = Texts.Get('CountOfEach', figureCount)
    view.Result.text = ''
    local templates = sim.SimDatas
    for side, slots in pairs(chosen) do
        local price = priceOf(slots, templates, figureCount)
        view[side .. 'Price'].text = Texts.Get('PriceOfAll', Texts.Number(price))
        for i = 1, SLOTS do self:Slot(side, i):Show(templates[slots[i]], figureCount, 1, 0) end
    end
end

function Simulator:Fight()
    local sim = SimMgr.Instance
    local request, result = sim.SimReq, sim.SimRes
    local figureCount = COUNTS[countIndex]
    local counts = {}
    for i = 1, SLOTS do counts[i] = figureCount end
    request.attackTempIds = chosen.attack
    request.defendTempIds = chosen.defend
    request.attackNums = counts
    request.defendNums = counts
    sim:DoSimulate()

    local resultText = 'NobodyWins'
    if result.attackWin == 1 then
        resultText = 'AttackersWin'
    elseif result.defendWin == 1 then
        resultText = 'DefendersWin'
    end
    self.View.Result.text = Texts.Get(resultText)

    local hpShares = { attack = result.attackHp, defend = result.defendHp }
    local deadCounts = { attack = result.attackDead, defend = result.defendDead }
    for side, slots in pairs(chosen) do
        for i = 1, SLOTS do
            self:Slot(side, i):Show(sim.SimDatas[slots[i]], figureCount, hpShares[side][i], deadCounts[side][i])
        end
    end
end

function Simulator:Slot(side, i) return LuaAssistantCommonUtil.GetLuaBehaviourTable(self.View[side][i]) end

return Simulator

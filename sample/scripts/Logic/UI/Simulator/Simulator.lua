-- Lets developers put together two sides of up to five groups each, and shows which side would win.
local Levels = require 'GameData.Levels'
local Panel = require 'Logic.UI.Panel'
local Texts = require 'Utils.Texts'

local SLOTS = 5
local COUNTS = { 5, 10, 20, 40 }
local EMPTY = 0
local FIRST_LEVEL = 1

local Simulator = Panel.Extend { Title = 'Simulator', AttackTitle = 'Attackers', DefendTitle = 'Defenders', FightLabel = 'Fight' }

-- Returns what all figures of a side cost, as a single sum of all kinds of prices.
local function worth(slots, templates, number)
    local sum = 0
    for _, choice in ipairs(slots) do
        if templates[choice] then
            local levels = Levels[tonumber(templates[choice].armyId)]
            for _, price in pairs((levels[templates[choice].lv] or levels[FIRST_LEVEL]).prices) do sum = sum + price * number end
        end
    end
    return sum
end

-- The number of the template in each slot, where 0 is an empty slot. The templates have the order of the kinds of armies.
local chosen = { attack = { 1, 1, 3, 0, 0 }, defend = { 2, 0, 0, 0, 0 } }
local level, count = 1, 2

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
    -- Add a template for each kind of army. Templates from an earlier time are still there.
    local sim, left = SimMgr.Instance, -#SimMgr.Instance.SimDatas
    for _ in pairs(Levels) do left = left + 1 end
    for _ = 1, left do sim:AddNewSim() end
    self:Prepare()
end

function Simulator:ChooseNext(side, slot)
    local slots = chosen[side]
    slots[slot] = slots[slot] == #SimMgr.Instance.SimDatas and EMPTY or slots[slot] + 1
    self:Prepare()
end

function Simulator:ChooseLevel()
    level = level % #Levels[1] + 1
    self:Prepare()
end

function Simulator:ChooseCount()
    count = count % #COUNTS + 1
    self:Prepare()
end

-- Fills the templates with the values of the chosen level, and shows both sides before their fight.
function Simulator:Prepare()
    local sim, view = SimMgr.Instance, self.View
    for _, template in ipairs(sim.SimDatas) do template.lv = level end
    sim:LuaUpdateSimDatas()
    view.LevelLabel.text, view.CountLabel.text = Texts.Get('LevelOfAll', level), Texts.Get('CountOfEach', COUNTS[count])
    view.Result.text = ''
    local templates = sim.SimDatas
    for side, slots in pairs(chosen) do
        view[side .. 'Price'].text = Texts.Get('PriceOfAll', Texts.Number(worth(slots, templates, COUNTS[count])))
        for i = 1, SLOTS do self:Slot(side, i):Show(templates[slots[i]], COUNTS[count], 1, 0) end
    end
end

function Simulator:Fight()
    local sim = SimMgr.Instance
    local request, result = sim.SimReq, sim.SimRes
    local numbers = {}
    for i = 1, SLOTS do numbers[i] = COUNTS[count] end
    request.attackTempIds, request.defendTempIds, request.attackNums, request.defendNums = chosen.attack, chosen.defend, numbers, numbers
    sim:DoSimulate()
    self.View.Result.text = Texts.Get(result.attackWin == 1 and 'AttackersWin' or result.defendWin == 1 and 'DefendersWin' or 'NobodyWins')
    local left = { attack = { result.attackHp, result.attackDead }, defend = { result.defendHp, result.defendDead } }
    for side, slots in pairs(chosen) do
        for i = 1, SLOTS do self:Slot(side, i):Show(sim.SimDatas[slots[i]], COUNTS[count], left[side][1][i], left[side][2][i]) end
    end
end

function Simulator:Slot(side, i) return LuaAssistantCommonUtil.GetLuaBehaviourTable(self.View[side][i]) end

return Simulator

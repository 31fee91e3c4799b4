-- Asks a question with two answers: { title, text, no, yes, onNo, onYes, mustAnswer }.
local Panel = require 'Logic.UI.Panel'

local Dialog = Panel.Extend {}

function Dialog:OnInit()
    self:OnClick('No', function() self:Answer(self.question.onNo) end)
    self:OnClick('Yes', function() self:Answer(self.question.onYes) end)
end

function Dialog:OnOpen(question)
    self.question = question
    local view = self.View
    view.Title.text, view.Text.text = question.title, question.text
    view.NoLabel.text, view.YesLabel.text = question.no, question.yes
    -- the picture is taken before the dialog fades in
    if not self.isShown then view.Blur:TryBlurManually() end
    self.isShown = true
end

function Dialog:OnClose() self.isShown = false end

function Dialog:OnBack() return self.question.mustAnswer end

-- Closed first: the answer may lead to the next question.
function Dialog:Answer(call)
    self:Close()
    if call then call() end
end

return Dialog

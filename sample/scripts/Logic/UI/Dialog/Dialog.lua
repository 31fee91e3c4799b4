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
    view.Title.text = question.title
    view.Text.text = question.text
    view.NoLabel.text = question.no
    view.YesLabel.text = question.yes
    -- The blurred background is a picture of the screen, so take it before the dialog appears.
    if not self.isShown then view.Blur:TryBlurManually() end
    self.isShown = true
end

function Dialog:OnClose() self.isShown = false end

function Dialog:OnBack() return self.question.mustAnswer end

-- Closes the dialog before it calls the function, because that may open the next dialog.
function Dialog:Answer(call)
    self:Close()
    if call then call() end
end

return Dialog

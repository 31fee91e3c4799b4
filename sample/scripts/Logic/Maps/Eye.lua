-- The player's eye over a map. A finger drags the ground, two rise and sink around the place between them, as the wheel does around the mouse, and a touch that stays where it is chooses what lies there.
-- What InputManager says of the fingers.
local COME, REST, GONE, SEVERAL = 1, 2, 3, 4

-- Pixels that a finger may tremble without dragging the ground.
local TREMBLE = 14
-- By how much a pinch raises or lowers the eye.
local RISE = 3
-- By how much a notch of the wheel does, and how little of one is not worth a move.
local NOTCH, REMNANT = 0.2, 0.01
-- So far behind the middle of the picture the eye stands for each unit of its height.
local LEAN = 0.7
-- The part of the way that a flight, or a turn of the wheel, covers in a tenth of a second.
local FLIGHT = 0.35

local Eye = {}

-- Called with the place that was touched, and with the point of the screen.
function Eye.OnTouch() end

-- Called when a pinch or the wheel leads higher than the eye may rise, or lower than it may sink; true where that led to another map.
function Eye.OnLimit() end

local camera, zoom
-- Another map that the player looks at meanwhile: its camera, between which heights it moves, and how far from the middle.
local visited
-- Where the finger came down, the ground that it holds, and whether it has moved.
local start, held, isDragged
-- Where a flight leads.
local target
-- Notches of the wheel that the eye has still to follow.
local notches = 0
-- The camera of a film, which the player only watches.
local leader

-- A scene with a map begins, and says how its camera moves.
function Eye.Begin(zoomConfig)
    zoom = zoomConfig
    Eye.Visit(nil)
end

-- Looks at another map: { camera, low, high, reach }. Nil leads back.
function Eye.Visit(other)
    visited, held, target = other, nil, nil
    camera = other and other.camera or MapMgr.Instance.MainCamera
end

-- From now on the player's camera is where another one is; nil gives it back.
function Eye.Follow(other) leader = other end

-- Once a frame, when all clips have moved what they move.
function Eye.StepLate()
    if leader then MapMgr.Instance.MainCamera:SetPosition(leader:GetPosition()) end
end

-- The place on the ground under a point of the screen.
local function groundAt(x, y)
    local groundX, _, groundZ = LuaAssistantCommonUtil.CalcWorldPosXyzByScreenPosXyz(camera, x, y, 1)
    return { x = groundX, z = groundZ }
end

local function bounds()
    if visited then return -visited.reach, -visited.reach, visited.reach, visited.reach end
    return LuaAssistantAreaUtil.GetCurrentMapBounds()
end

local function place(x, height, z)
    local minX, minZ, maxX, maxZ = bounds()
    if maxX > minX then
        x = math.max(minX + LEAN * height, math.min(maxX + LEAN * height, x))
        z = math.max(minZ, math.min(maxZ, z))
    end
    camera:SetPosition(Vector3.New(x, height, z))
end

-- Looks at a place, at once or by a short flight.
function Eye.Show(x, z, atOnce)
    local height = Eye.Height()
    if not atOnce then
        target = { x = x, z = z }
        return
    end
    -- a flight, or a finger that drags, would lead back from there
    held, target = nil, nil
    place(x + LEAN * height, height, z)
end

function Eye.Middle()
    local at = camera:GetPosition()
    return at.x - LEAN * at.y, at.z
end

function Eye.Height() return camera:GetPosition().y end

function Eye.SetHeight(height)
    local x, z = Eye.Middle()
    place(x + LEAN * height, height, z)
end

-- Sinks by an amount around a point of the screen; a negative one rises.
local function sink(focus, amount)
    local before, at = groundAt(focus.x, focus.y), camera:GetPosition()
    local low, high = zoom.cameraMinHeight, zoom.cameraMaxHeight
    if visited then low, high = visited.low, visited.high end
    local height = at.y * math.exp(-amount)
    if (height < low or height > high) and Eye.OnLimit(height > high) then return end
    height = math.max(low, math.min(high, height))
    place(at.x, height, at.z)
    local after = groundAt(focus.x, focus.y)
    place(at.x + before.x - after.x, height, at.z + before.z - after.z)
end

local function drag(touch)
    if not isDragged and math.abs(touch.x - start.x) + math.abs(touch.y - start.y) < TREMBLE then return end
    isDragged = true
    local at, under = camera:GetPosition(), groundAt(touch.x, touch.y)
    place(at.x + held.x - under.x, at.y, at.z + held.z - under.z)
end

local function partOf(delta) return 1 - (1 - FLIGHT) ^ (delta * 10) end

local function followWheel(delta)
    local mouse = LuaAssistantCommonUtil.GetMousePos()
    local step = notches * partOf(delta)
    notches, target = notches - step, nil
    if LuaAssistantCommonUtil.IsIn2DUIArea(mouse) then notches = 0
    else sink(mouse, step * NOTCH) end
end

local function fly(delta)
    local x, z = Eye.Middle()
    local part = partOf(delta)
    local dx, dz = target.x - x, target.z - z
    if dx * dx + dz * dz < 0.01 then target = nil
    else
        local at = camera:GetPosition()
        place(at.x + dx * part, at.y, at.z + dz * part)
    end
end

-- Once a frame, while a map is shown.
function Eye.Step(delta)
    if leader then return end
    if IsNil(camera) or IsNil(zoom) then return end
    local state, touch = InputManager.GetTouchState(), InputManager.GetTouchPos()
    if state == COME and not LuaAssistantCommonUtil.IsIn2DUIArea(touch) then
        start, held, isDragged, target = touch, groundAt(touch.x, touch.y), false, nil
    elseif state == SEVERAL then
        -- what is left of a pinch drags nothing
        held = nil
        local focus = InputManager.GetZoomFocus()
        if not LuaAssistantCommonUtil.IsIn2DUIArea(focus) then sink(focus, InputManager.GetZoomAmount() * RISE) end
    elseif held and state == REST then drag(touch)
    elseif held and state == GONE then
        -- it may have moved on since the last frame
        drag(touch)
        local touched = held
        held = nil
        if not isDragged and not visited then Eye.OnTouch(touched.x, touched.z, touch) end
    elseif state == 0 then held = nil
    end
    notches = notches + LuaAssistantCommonUtil.GetMouseScrollWheelVal()
    if math.abs(notches) > REMNANT then followWheel(delta) end
    if target then fly(delta) end
end

return Eye

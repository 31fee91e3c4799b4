-- The player's camera over a map. One finger drags the ground. Two fingers raise and lower the camera around the point between them, and
-- the wheel does this around the mouse. A touch without a movement chooses what lies there.
-- The states of the fingers that InputManager reports.
local COME, REST, GONE, SEVERAL = 1, 2, 3, 4

-- Pixels that a finger may move before it drags the ground.
local TREMBLE = 14
-- How much a pinch raises or lowers the camera.
local RISE = 3
-- How much one notch of the wheel raises or lowers the camera, and the part of a notch that is too small for another step.
local NOTCH, REMNANT = 0.2, 0.01
-- The camera looks down at an angle: for each unit of its height, it stands this far behind the middle of the picture.
local LEAN = 0.7
-- Part of the remaining way that a flight, or a turn of the wheel, covers in a tenth of a second.
local FLIGHT = 0.35

local Eye = {}

-- Called with the place on the ground that the player has touched, and with the point on the screen.
function Eye.OnTouch() end

-- Called when a pinch or the wheel would lead higher or lower than the camera may go. Returns true if this has led to another map.
function Eye.OnLimit() end

local camera, zoom
-- The other map at which the player looks, or nil: its camera, the limits of the camera's height, and its greatest distance from the
-- middle.
local visited
-- The point of the screen where the finger came down, the place on the ground that it holds, and whether it has moved since.
local start, held, isDragged
-- The place to which a flight leads, or nil.
local target
-- Notches of the wheel that the camera still has to follow.
local notches = 0
-- The camera of a film that the player watches, or nil.
local leader

-- Called by the scene of a map, which brings the limits of the camera's height.
function Eye.Begin(zoomConfig)
    zoom = zoomConfig
    Eye.Visit(nil)
end

-- Moves the camera of another map from now on: { camera, low, high, reach }. Nil returns to the first map.
function Eye.Visit(other)
    visited, held, target = other, nil, nil
    camera = other and other.camera or MapMgr.Instance.MainCamera
end

-- Lets the player's camera follow another one. Nil ends this.
function Eye.Follow(other) leader = other end

-- Called once per frame after all animations, which may have moved the other camera.
function Eye.StepLate()
    if leader then MapMgr.Instance.MainCamera:SetPosition(leader:GetPosition()) end
end

-- Returns the place on the ground under a point of the screen.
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

-- Moves the camera to a place on the ground, at once or with a short flight.
function Eye.Show(x, z, atOnce)
    local height = Eye.Height()
    if not atOnce then
        target = { x = x, z = z }
        return
    end
    -- End a flight and the drag of a finger, because they would lead the camera back.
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

-- Lowers the camera around a point of the screen, or raises it if the amount is negative.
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

-- Called once per frame. Does nothing while no map is shown.
function Eye.Step(delta)
    if leader then return end
    if IsNil(camera) or IsNil(zoom) then return end
    local state, touch = InputManager.GetTouchState(), InputManager.GetTouchPos()
    if state == COME and not LuaAssistantCommonUtil.IsIn2DUIArea(touch) then
        start, held, isDragged, target = touch, groundAt(touch.x, touch.y), false, nil
    elseif state == SEVERAL then
        -- After a pinch, the last finger does not drag the ground.
        held = nil
        local focus = InputManager.GetZoomFocus()
        if not LuaAssistantCommonUtil.IsIn2DUIArea(focus) then sink(focus, InputManager.GetZoomAmount() * RISE) end
    elseif held and state == REST then drag(touch)
    elseif held and state == GONE then
        -- The finger may have moved since the last frame.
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

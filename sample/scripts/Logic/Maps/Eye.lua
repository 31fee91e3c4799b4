-- The player's camera over a map. One finger drags the ground. Two fingers raise and lower the camera around the point between them, and
-- the wheel does this around the mouse. A touch without a movement chooses what lies there.

-- The states of the fingers that InputManager reports.
local NO_FINGER = 0
local FINGER_BEGINS = 1
local FINGER_STAYS = 2
local FINGER_ENDS = 3
local SEVERAL_FINGERS = 4

-- Pixels that a finger may move before it drags the ground.
local DRAG_THRESHOLD = 14
-- A pinch lowers the camera by the amount that InputManager reports, multiplied by this factor.
local PINCH_FACTOR = 3
-- Turning the mouse wheel by one notch lowers the camera by about this part of its height.
local NOTCH_FACTOR = 0.2
-- The camera follows the wheel more and more slowly. It stops when less than this part of a notch is left.
local SMALLEST_NOTCH = 0.01
-- The camera looks down at an angle: for each unit of its height, it stands this far behind the middle of the picture.
local LEAN = 0.7
-- Smallest distance in world units between the middle of the picture and the edges of the map. Clouds cover the edges, so the player would
-- otherwise see no land there.
local CLOUDY_RIM = 20
-- Part of the remaining way that a flight, or a turn of the wheel, covers in a tenth of a second.
local FLIGHT = 0.35

local Eye = {}

-- Called with the place on the ground that the player has touched, and with the point on the screen.
function Eye.OnTouch() end

-- Called when a pinch or the wheel would lead higher or lower than the camera may go. Returns true if this has led to another map.
function Eye.OnLimit() end

-- The camera that the player moves, and the limits of its height over the scene's own map.
local camera, zoom
-- The other map at which the player looks, or nil: its camera, the limits of the camera's height, and its greatest distance from the
-- middle.
local visited
-- The point of the screen where the finger came down.
local touchStart
-- The place on the ground that the finger holds, or nil.
local held
-- True if the finger has moved since it came down.
local isDragged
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

-- Lets the player move the camera of another map from now on: { camera, low, high, reach }. The height of this camera is between low and
-- high. Its greatest distance from the middle of the map is reach. Nil returns to the first map.
function Eye.Visit(other)
    visited = other
    held = nil
    target = nil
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
    -- The function needs a distance from the camera, but returns the same place for every distance above 0.
    local anyDistance = 1
    local groundX, _, groundZ = LuaAssistantCommonUtil.CalcWorldPosXyzByScreenPosXyz(camera, x, y, anyDistance)
    return { x = groundX, z = groundZ }
end

local function bounds()
    if visited then return -visited.reach, -visited.reach, visited.reach, visited.reach end
    local minX, minZ, maxX, maxZ = LuaAssistantAreaUtil.GetCurrentMapBounds()
    return minX + CLOUDY_RIM, minZ + CLOUDY_RIM, maxX - CLOUDY_RIM, maxZ - CLOUDY_RIM
end

-- Moves the camera, but not beyond the borders of the map.
local function moveCamera(x, height, z)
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
    held = nil
    target = nil
    moveCamera(x + LEAN * height, height, z)
end

-- Returns the place on the ground in the middle of the picture.
function Eye.Middle()
    local position = camera:GetPosition()
    return position.x - LEAN * position.y, position.z
end

function Eye.Height() return camera:GetPosition().y end

function Eye.SetHeight(height)
    local x, z = Eye.Middle()
    moveCamera(x + LEAN * height, height, z)
end

-- Lowers the camera, or raises it if the amount is negative. The ground under the focus, which is a point of the screen, stays there.
local function lowerCamera(focus, amount)
    local groundBefore = groundAt(focus.x, focus.y)
    local position = camera:GetPosition()
    local low, high = zoom.cameraMinHeight, zoom.cameraMaxHeight
    if visited then low, high = visited.low, visited.high end
    local height = position.y * math.exp(-amount)
    local isBeyondLimit = height < low or height > high
    if isBeyondLimit and Eye.OnLimit(height > high) then return end
    height = math.max(low, math.min(high, height))
    -- Change the height first. Then move the camera sideways, so that the same place on the ground is under the point again.
    moveCamera(position.x, height, position.z)
    local groundAfter = groundAt(focus.x, focus.y)
    moveCamera(position.x + groundBefore.x - groundAfter.x, height, position.z + groundBefore.z - groundAfter.z)
end

local function drag(touch)
    local distance = math.abs(touch.x - touchStart.x) + math.abs(touch.y - touchStart.y)
    if not isDragged and distance < DRAG_THRESHOLD then return end
    isDragged = true
    local position = camera:GetPosition()
    local ground = groundAt(touch.x, touch.y)
    moveCamera(position.x + held.x - ground.x, position.y, position.z + held.z - ground.z)
end

-- Returns the part of the remaining way that a flight or a turn of the wheel covers in this frame.
local function flightPart(delta) return 1 - (1 - FLIGHT) ^ (delta * 10) end

local function followWheel(delta)
    local mouse = LuaAssistantCommonUtil.GetMousePos()
    local step = notches * flightPart(delta)
    notches = notches - step
    target = nil
    if LuaAssistantCommonUtil.IsIn2DUIArea(mouse) then
        notches = 0
    else
        lowerCamera(mouse, step * NOTCH_FACTOR)
    end
end

local function fly(delta)
    local x, z = Eye.Middle()
    local part = flightPart(delta)
    local dx, dz = target.x - x, target.z - z
    local hasArrived = dx * dx + dz * dz < 0.01
    if hasArrived then
        target = nil
    else
        local position = camera:GetPosition()
        moveCamera(position.x + dx * part, position.y, position.z + dz * part)
    end
end

-- Called once per frame. Does nothing while no map is shown.
function Eye.Step(delta)
    if leader then return end
    if IsNil(camera) or IsNil(zoom) then return end
    local state = InputManager.GetTouchState()
    local touch = InputManager.GetTouchPos()
    if state == FINGER_BEGINS and not LuaAssistantCommonUtil.IsIn2DUIArea(touch) then
        touchStart = touch
        held = groundAt(touch.x, touch.y)
        isDragged = false
        target = nil
    elseif state == SEVERAL_FINGERS then
        -- After a pinch, the last finger does not drag the ground.
        held = nil
        local focus = InputManager.GetZoomFocus()
        if not LuaAssistantCommonUtil.IsIn2DUIArea(focus) then lowerCamera(focus, InputManager.GetZoomAmount() * PINCH_FACTOR) end
    elseif held and state == FINGER_STAYS then
        drag(touch)
    elseif held and state == FINGER_ENDS then
        -- The finger may have moved since the last frame.
        drag(touch)
        local touched = held
        held = nil
        if not isDragged and not visited then Eye.OnTouch(touched.x, touched.z, touch) end
    elseif state == NO_FINGER then
        held = nil
    end
    notches = notches + LuaAssistantCommonUtil.GetMouseScrollWheelVal()
    if math.abs(notches) > SMALLEST_NOTCH then followWheel(delta) end
    if target then fly(delta) end
end

return Eye

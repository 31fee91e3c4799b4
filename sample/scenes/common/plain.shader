{
    // Ground of one colour. It writes no depth, like the ground of the maps, because shadows are only drawn where no object has written depth.
    "name": "Scenes/Plain",
    "queue": 1900,
    "depthWrite": false,
    "properties": { "_Color": [1, 1, 1, 1] }
}

VARYING vec4 tint;

#vertex
PER_INSTANCE vec4 _Color;

void main()
{
    tint = _Color;
    gl_Position = toClip(localPosition);
}

#fragment
void main() { result = tint; }

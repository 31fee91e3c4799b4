{
    // ground of one colour. Like that of the maps it writes no depth: shadows tell by that where nothing stands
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

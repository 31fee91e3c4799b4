{
    "name": "Unlit/Color",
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

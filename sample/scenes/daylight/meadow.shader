{
    // Flat ground in the light of the scene. It writes no depth, like the ground of the maps, because shadows are only drawn where no
    // object has written depth.
    "name": "Scenes/Meadow",
    "queue": 1900,
    "depthWrite": false,
    "properties": { "_Color": [1, 1, 1, 1] }
}

VARYING vec4 tint;
VARYING vec3 place;

#vertex
PER_INSTANCE vec4 _Color;

void main()
{
    tint = _Color;
    place = toWorld(localPosition);
    gl_Position = toClip(localPosition);
}

#fragment
void main() { result = vec4(withFog(withLight(tint.rgb, vec3(0.0, 1.0, 0.0)), place), 1.0); }

{
    // buildings in battles: plain colours, and that of the owner where the model's is clear
    "name": "Battle/Building",
    "properties": { "_TintColor": [0.78, 0.75, 0.66, 1] }
}

VARYING vec3 worldNormal;
VARYING vec3 tint;

#vertex
PER_INSTANCE vec4 _TintColor;

void main()
{
    tint = mix(_TintColor.rgb, color.rgb, color.a);
    worldNormal = toWorldNormal(localNormal);
    gl_Position = viewProjection * vec4(toWorld(localPosition), 1.0);
}

#fragment
void main() { result = vec4(withLight(tint, normalize(worldNormal)), 1.0); }

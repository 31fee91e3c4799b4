{
    "name": "Lit",
    "properties": { "_MainTex": "white", "_Color": [1, 1, 1, 1] }
}

VARYING vec2 uv;
VARYING vec3 worldNormal;
VARYING vec3 worldPosition;
VARYING vec4 tint;

#vertex
uniform vec4 _MainTex_ST;
PER_INSTANCE vec4 _Color;

void main()
{
    uv = uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = color * _Color;
    worldNormal = toWorldNormal(localNormal);
    worldPosition = toWorld(localPosition);
    gl_Position = viewProjection * vec4(worldPosition, 1.0);
}

#fragment
uniform sampler2D _MainTex;

void main()
{
    vec4 albedo = texture(_MainTex, uv) * tint;
    result = vec4(withFog(withLight(albedo.rgb, normalize(worldNormal)), worldPosition), albedo.a);
}

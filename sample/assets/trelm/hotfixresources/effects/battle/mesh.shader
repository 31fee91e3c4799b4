{
    // pictures on the meshes of effects; the texture lies on their x and y. What effects animate are the values named below
    "name": "Battle/Mesh",
    "queue": 3000,
    "blend": "One OneMinusSourceAlpha",
    "depthWrite": false,
    "properties": { "_MainTex": "white", "_MainTex_ST": [1, 1, 0, 0], "_TintColor": [1, 1, 1, 1], "_Intensity": 1 }
}

VARYING vec2 uv;
VARYING vec4 tint;

#vertex
PER_INSTANCE vec4 _MainTex_ST;
PER_INSTANCE vec4 _TintColor;
uniform float _Intensity;

void main()
{
    uv = vec2(0.5 - position.x, 0.5 + position.y) * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = vec4(_TintColor.rgb * _Intensity, 1.0) * _TintColor.a;
    gl_Position = toClip(position);
}

#fragment
uniform sampler2D _MainTex;

void main() { result = texture(_MainTex, uv) * tint; }

// a picture that lies in the dark at 1 and in full light at 0
#fragment
uniform sampler2D _MainTex;
uniform float _LerpSwitch;

void main()
{
    result = texture(_MainTex, uv) * tint;
    // what is dark loses its colours first
    float grey = dot(result.rgb, vec3(0.3, 0.59, 0.11));
    result.rgb = mix(result.rgb, vec3(0.05, 0.08, 0.07) + grey * vec3(0.18, 0.22, 0.2), clamp(_LerpSwitch, 0.0, 1.0));
    result.a *= inside();
}

{
    "name": "%NAME%",
    "queue": 3000,
    "blend": "alpha",
    "depthTest": "_ZTest",
    "depthWrite": false,
    "cull": "off",
    "properties": { "_MainTex": "white", "_FontTex": "white", "_ClipTex": "white", "_Color": [1, 1, 1, 1], "_ZTest": 4 }
}

%DEFINES%

VARYING vec2 uv;
VARYING vec4 tint;
#ifdef BATCH
VARYING float isPicture;
#endif
#ifdef CLIPS
VARYING vec2 clip[CLIPS];
#endif

#vertex
uniform vec4 _Color;
#ifdef CLIPS
// Converts a point from the panel's space into each clipping region, whose edges lie at -1 and 1.
uniform vec4 _ClipX[CLIPS];
uniform vec4 _ClipY[CLIPS];
#endif

// Widgets with a pivot are scaled and fade out while the camera rises. The normal is the vector from the pivot to the vertex.
// tangent.x and tangent.y are two camera heights, and the fraction of each is the scale at that height, divided by 100.
// tangent.z and tangent.w are the heights at which the fading begins and ends.
vec3 followHeight(inout float alpha)
{
    if (tangent.y <= 1.0) return position;
    float height = cameraPosition.y;
    vec2 heights = floor(tangent.xy + 0.0001), scales = (tangent.xy - heights) * 100.0;
    float risen = clamp((height - heights.x) / max(heights.y - heights.x, 0.001), 0.0, 1.0);
    alpha *= 1.0 - clamp((height - tangent.z) / max(tangent.w - tangent.z, 0.001), 0.0, 1.0);
    return position + normal * (mix(scales.x, scales.y, risen) - 1.0);
}

void main()
{
    uv = uv0.xy;
    tint = color * _Color;
    vec3 place = followHeight(tint.a);
#ifdef BATCH
    isPicture = uv1.z;
#endif
#ifdef CLIPS
    for (int i = 0; i < CLIPS; i++)
        clip[i] = vec2(dot(_ClipX[i].xyz, vec3(place.xy, 1.0)), dot(_ClipY[i].xyz, vec3(place.xy, 1.0)));
#endif
    gl_Position = toClip(place);
}

#fragment
uniform sampler2D _MainTex;
#ifdef BATCH
uniform sampler2D _FontTex;
#endif
#ifdef TEXTURE_CLIP
uniform sampler2D _ClipTex;
#endif
#ifdef CLIPS
// Half the size of each region, divided by the width of its soft edge.
uniform vec4 _ClipFade[CLIPS];
#endif

void main()
{
#if defined(BATCH)
    result = isPicture > 0.5 ? texture(_MainTex, uv) * tint : texture(_FontTex, uv) * tint;
#else
    result = texture(_MainTex, uv) * tint;
#endif
#ifdef CLIPS
    for (int i = 0; i < CLIPS; i++)
    {
        vec2 inside = clamp((1.0 - abs(clip[i])) * _ClipFade[i].xy, 0.0, 1.0);
        result.a *= inside.x * inside.y;
    }
#endif
#ifdef TEXTURE_CLIP
    result.a *= texture(_ClipTex, clip[0] * 0.5 + 0.5).a;
#endif
}

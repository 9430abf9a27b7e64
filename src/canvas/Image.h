#pragma once
// A sprite in a rectangle. Without a sprite it is a plain area of its colour.

#include "canvas/Graphic.h"
#include "graphics/images/Sprite.h"

namespace Engine {

enum class ImageType
{
    SIMPLE,
    SLICED, // the sprite's borders keep their size; a sprite without borders is drawn as SIMPLE
    TILED,  // repeated from the top left
    FILLED, // only a part is drawn; borders keep their size in a straight fill
};
JSON_ENUM(ImageType, SIMPLE, SLICED, TILED, FILLED)

enum class FillMethod
{
    HORIZONTAL,
    VERTICAL,
    RADIAL, // around the middle; the amount 1 is a whole turn
};
JSON_ENUM(FillMethod, HORIZONTAL, VERTICAL, RADIAL)

// Where a fill begins. A straight fill begins at the left or bottom unless the opposite side is set.
enum class FillOrigin
{
    LEFT,
    BOTTOM,
    RIGHT,
    TOP,
};
JSON_ENUM(FillOrigin, LEFT, BOTTOM, RIGHT, TOP)

class Image : public Graphic
{
public:
    const AssetRef<Sprite>& GetSprite() const { return sprite; }
    void SetSprite(AssetRef<Sprite> value);
    ImageType Type() const { return type; }
    void SetType(ImageType value);
    void SetPreserveAspect(bool value);

    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float value); // kept within 0 and 1
    void SetFill(FillMethod method, FillOrigin origin, bool isClockwise = true);

    // Gives the rectangle the size that the sprite was drawn for.
    void SetNativeSize();

    template <class F> static void Fields(F& f)
    {
        Graphic::Fields(f);
        f("sprite", &Image::sprite);
        f("type", &Image::type);
        f("preserveAspect", &Image::preserveAspect);
        f("fillCenter", &Image::fillCenter);
        f("borderScale", &Image::borderScale);
        f("fillMethod", &Image::fillMethod);
        f("fillOrigin", &Image::fillOrigin);
        f("fillAmount", &Image::fillAmount);
        f("clockwise", &Image::clockwise);
    }

protected:
    void BuildMesh(QuadMesh& mesh) override;

private:
    AssetRef<Sprite> sprite;
    ImageType type = ImageType::SLICED;
    bool preserveAspect = false; // fits the sprite into the rectangle undistorted, placed by the pivot
    bool fillCenter = true;      // for a sliced image; false draws only its frame
    float borderScale = 1;       // scales borders and tiles
    FillMethod fillMethod = FillMethod::HORIZONTAL;
    FillOrigin fillOrigin = FillOrigin::LEFT;
    float fillAmount = 1;
    bool clockwise = true;
};

// A whole texture, or a part of one, in a rectangle: what a camera has rendered, or a downloaded picture. Without a
// texture it draws nothing.
class RawImage : public Graphic
{
public:
    const AssetRef<Texture>& GetTexture() const { return texture; }
    void SetTexture(AssetRef<Texture> value);

    template <class F> static void Fields(F& f)
    {
        Graphic::Fields(f);
        f("texture", &RawImage::texture);
        f("uvRect", &RawImage::uvRect);
    }

protected:
    void BuildMesh(QuadMesh& mesh) override;

private:
    AssetRef<Texture> texture;
    Rect uvRect{0, 0, 1, 1};
};

} // namespace Engine

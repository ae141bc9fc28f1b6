import { BrandWord } from '#ui/brand/BrandWord.tsx';

const brand = 'Vorlane';

/** Shows a title in which the product's name is replaced by its logo. */
export function BrandedTitle({ text }: { text: string }) {
  const brandStart = text.indexOf(brand);
  if (brandStart < 0) return text;
  return (
    <>
      {text.slice(0, brandStart)}
      <BrandWord />
      {text.slice(brandStart + brand.length)}
    </>
  );
}

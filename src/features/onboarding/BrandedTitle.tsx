import { BrandWord } from '#ui/brand/BrandWord.tsx';

const brand = 'Vorlane';

/** Shows a title in which the product's name is replaced by its logo. */
export function BrandedTitle({ text }: { text: string }) {
  const place = text.indexOf(brand);
  if (place < 0) return text;
  return (
    <>
      {text.slice(0, place)}
      <BrandWord />
      {text.slice(place + brand.length)}
    </>
  );
}

/** The product's name, letter by letter, with the mark as its last letter. */
export function BrandWord({
  className,
  decorative = false,
}: {
  className?: string;
  decorative?: boolean;
}) {
  return (
    <span className={className} aria-hidden={decorative || undefined}>
      Vorlane
    </span>
  );
}

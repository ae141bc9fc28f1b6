/** The product's name as still text, safe to draw into a picture. */
export function BrandWordmark({ className }: { className?: string }) {
  return <span className={className}>Vorlane</span>;
}

/** The product's mark. */
export function BrandMark({ size = 32, className }: { size?: number; className?: string }) {
  return <svg width={size} height={size} viewBox="0 0 64 64" className={className} aria-hidden />;
}

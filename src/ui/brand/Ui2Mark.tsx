/** The product's mark on a tile, as on an application icon. */
export function Ui2Mark({ size = 24, className }: { size?: number; className?: string }) {
  return <svg width={size} height={size} viewBox="0 0 64 64" className={className} aria-hidden />;
}

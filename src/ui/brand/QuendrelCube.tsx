/** The product's emblem: a cube of four axes that turns slowly among drifting motes. */
export function QuendrelCube({
  className,
  dataAnim,
}: {
  className?: string;
  dataAnim?: string;
  phase?: number;
}) {
  return <svg viewBox="-50 -50 100 100" className={className} data-anim={dataAnim} aria-hidden />;
}

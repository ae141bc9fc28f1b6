import { Avatar } from '#ui/status/Avatar.tsx';

const reached = 'var(--vl-user-xp-progress)';
const sweep = `conic-gradient(rgb(var(--vl-chart-energy-start)), rgb(var(--vl-chart-energy-mid)) calc(${reached} / 2), rgb(var(--vl-chart-energy-end)) ${reached}, rgb(var(--vl-track)) ${reached})`;

interface XpRingProps {
  name: string;
  picture?: string;
  /** In per cent of the way to the next level. Without it there is no ring. */
  progress?: number;
  size: number;
}

/** Somebody's picture in a ring that fills on the way to the next level. */
export const XpRing = ({ name, picture, progress, size }: XpRingProps) => (
  <span
    className="grid shrink-0 place-items-center rounded-full"
    style={{
      width: size + 8,
      height: size + 8,
      ...(progress !== undefined && {
        background: sweep,
        '--vl-user-xp-progress': `${progress}%`,
      }),
    }}
  >
    <span className="grid rounded-full bg-bg p-[1.5px]">
      <Avatar name={name} src={picture} size={size} />
    </span>
  </span>
);

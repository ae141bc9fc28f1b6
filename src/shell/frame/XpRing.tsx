import { Avatar } from '#ui/status/Avatar.tsx';

const reached = 'var(--vl-user-xp-progress)';
const sweep = `conic-gradient(rgb(var(--vl-chart-energy-start)), rgb(var(--vl-chart-energy-mid)) calc(${reached} / 2), rgb(var(--vl-chart-energy-end)) ${reached}, rgb(var(--vl-track)) ${reached})`;

interface XpRingProps {
  name: string;
  picture?: string;
  /** Progress to the next level in percent. If undefined, there is no ring. */
  progress?: number;
  size: number;
}

/** Shows a person's picture in a ring that fills with their progress to the next level. */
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

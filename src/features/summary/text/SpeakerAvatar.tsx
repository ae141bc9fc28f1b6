import { AvatarGlyph } from '#ui/status/AvatarGlyph.tsx';

// In one stroke, and drawn once for all: a long transcript shows it beside every line that scrolls by.
const soundWaves = (
  <span className="absolute -right-1 -bottom-1 grid size-3.5 place-items-center rounded-full bg-panel text-muted">
    <svg
      width="10"
      height="10"
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth="2"
      strokeLinecap="round"
    >
      <path d="M2 10v3M6 6v11M10 3v18M14 8v7M18 5v13M22 10v3" />
    </svg>
  </span>
);

/** The face of somebody who is heard, in the tone of the element around it. */
export const SpeakerAvatar = ({ name }: { name: string }) => (
  <span
    aria-hidden
    className="vl-avatar vl-avatar--tinted relative size-7 overflow-visible shrink-0 text-xs"
  >
    <AvatarGlyph name={name} size={15} />
    {soundWaves}
  </span>
);

import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { AvatarGlyph } from '#ui/status/AvatarGlyph.tsx';

/** The face of somebody who is heard, in the tone of the element around it. */
export const SpeakerAvatar = ({ name }: { name: string }) => (
  <span aria-hidden className="vl-avatar vl-avatar--tinted relative size-7 shrink-0 text-xs">
    <AvatarGlyph name={name} size={15} />
    <span className="absolute -right-1 -bottom-1 grid size-3.5 place-items-center rounded-full bg-panel text-muted">
      <AudioLinesIcon size={10} />
    </span>
  </span>
);

import { AvatarGlyph } from '#ui/status/AvatarGlyph.tsx';
import './speakerAvatar.css';

/** The face of somebody who is heard, in the tone of the element around it. */
export const SpeakerAvatar = ({ name }: { name: string }) => (
  <span
    aria-hidden
    className="vl-avatar vl-avatar--tinted vl-speaker-avatar size-7 overflow-visible text-xs"
  >
    <AvatarGlyph name={name} size={15} />
  </span>
);

import { PersonIcon } from '#ui/icons/icons.ts';
import { avatarGlyphText } from '#ui/status/avatarGlyphText.ts';
import './speakerAvatar.css';

/** Shows the avatar of a speaker, with a symbol for sound, in the colour of the element around it. */
export const SpeakerAvatar = ({ name }: { name: string }) => (
  <span
    aria-hidden
    className="vl-avatar vl-avatar--tinted vl-avatar__glyph vl-speaker-avatar size-7 overflow-visible text-xs"
  >
    {avatarGlyphText(name) || <PersonIcon size={15} strokeWidth={1.8} />}
  </span>
);

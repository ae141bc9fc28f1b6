/*
 * Chooses between a picture and a glyph, then puts the choice in a plain image element or, if
 * `onClick` is given, in a button. Both share the same classes and size. A picture that fails to
 * load is remembered in state, so that the next render falls back to the glyph.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useToneClass } from '#ui/environment/personTones.ts';
import { AvatarGlyph } from './AvatarGlyph.tsx';

interface AvatarProps {
  name: string;
  src?: string;
  size?: number;
  onClick?: () => void;
  /** Shows the person's colour behind a picture, too. */
  tinted?: boolean;
  className?: string;
}

/** A person's picture, or else a letter or number in the person's colour. */
export function Avatar({ name, src, size = 38, onClick, tinted = false, className }: AvatarProps) {
  const { t } = useTranslation();
  const toneOf = useToneClass();
  const [unshown, setUnshown] = useState<string>();
  // Compares sources instead of keeping a flag: after `a.png` has failed, a new `src` of `b.png`
  // is still tried.
  const picture = src === unshown ? undefined : src;
  // An empty name gets no tone, even with `tinted`.
  const isTinted = name !== '' && (tinted || !picture);
  const look = {
    className: cn('vl-avatar', isTinted && ['vl-avatar--tinted', toneOf(name)], className),
    style: { width: size, height: size },
  };
  const content = picture ? (
    <img src={picture} alt="" onError={() => setUnshown(picture)} />
  ) : (
    <AvatarGlyph name={name} size={0.48 * size} fontSize={Math.round(0.42 * size)} />
  );
  if (!onClick) {
    return (
      <span {...look} role="img" aria-label={name || t('nav.profile')}>
        {content}
      </span>
    );
  }
  return (
    <IconButton
      {...look}
      className={cn('vl-avatar-press rounded-full', look.className)}
      aria-label={t('nav.profile')}
      onClick={onClick}
    >
      {content}
    </IconButton>
  );
}

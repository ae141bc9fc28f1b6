/*
 * Draws the Apple sign-in button in two sizes, as a plain button or as the submit button of a
 * form. Both logos are in the markup, and the same `data-appearance` condition that sets the
 * colours hides one of them, so a change of theme needs no new render.
 */
import type { MouseEvent } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';

interface AppleSignInButtonProps {
  onClick?: (press: MouseEvent) => void;
  disabled?: boolean;
  busy?: boolean;
  type?: 'button' | 'submit';
  size?: 'sm' | 'lg';
}

/** Apple requires a black button on a light page and a white button on a dark page. */
const colours =
  'bg-black text-white not-disabled:hover:bg-black/80 in-data-[appearance=dark]:bg-white in-data-[appearance=dark]:text-black in-data-[appearance=dark]:not-disabled:hover:bg-white/85';

/**
 * The default type is `button`, so that a press inside a form doesn't submit it unless the caller
 * asks for that, as `AppleInvitePanel` does.
 */
export function AppleSignInButton({
  onClick,
  disabled = false,
  busy = false,
  type = 'button',
  size = 'lg',
}: AppleSignInButtonProps) {
  const { t } = useTranslation();
  return (
    <Button
      type={type}
      size={size}
      className={cn(size === 'lg' && 'w-full', colours)}
      disabled={disabled}
      loading={busy}
      onClick={onClick}
    >
      <img
        className="size-[1.25em] in-data-[appearance=dark]:hidden"
        src="/brands/apple-signin-white.svg"
        alt=""
      />
      <img
        className="hidden size-[1.25em] in-data-[appearance=dark]:block"
        src="/brands/apple-signin-black.svg"
        alt=""
      />
      {t('appleSignIn.button')}
    </Button>
  );
}

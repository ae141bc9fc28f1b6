/*
 * Draws a full-width button with the Apple logo. Both versions of the logo are in the markup, each
 * with its own class, so the component itself never has to ask for the appearance.
 */
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';

interface AppleSignInButtonProps {
  onClick?: () => void;
  disabled?: boolean;
  busy?: boolean;
  /**
   * Stays 'button' unless the caller chooses otherwise, so that a click doesn't submit a form
   * around it.
   */
  type?: 'button' | 'submit';
}

/** In the colours that Apple asks for, which change with the appearance. */
export function AppleSignInButton({
  onClick,
  disabled = false,
  busy = false,
  type = 'button',
}: AppleSignInButtonProps) {
  const { t } = useTranslation();
  return (
    <Button
      type={type}
      size="lg"
      className="vl-apple-button w-full"
      disabled={disabled || busy}
      aria-busy={busy}
      onClick={onClick}
    >
      <img className="vl-apple-button__on-dark" src="/brands/apple-signin-white.svg" alt="" />
      <img className="vl-apple-button__on-light" src="/brands/apple-signin-black.svg" alt="" />
      {t('appleSignIn.button')}
    </Button>
  );
}

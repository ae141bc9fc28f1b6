/*
 * Renders a button that copies the given text and changes its label for 1600 ms once the copy has
 * succeeded. A toast that carries diagnostics shows it below the message.
 */
import type { MouseEvent } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { useBriefFlag } from './useBriefFlag.ts';

interface DiagnosticsCopyButtonProps {
  text: string;
  className?: string;
}

export function DiagnosticsCopyButton({
  text,
  className = 'vl-toast__diag',
}: DiagnosticsCopyButtonProps) {
  const { t } = useTranslation();
  const [copied, showCopied] = useBriefFlag(1600);
  const copy = (event: MouseEvent) => {
    // Keeps the click from also reaching handlers on the elements around the button.
    event.stopPropagation();
    // After a failed copy the label stays as it is, and the empty handler prevents an unhandled
    // rejection.
    copyText(text).then(showCopied, () => {});
  };
  return (
    <button type="button" className={className} onClick={copy}>
      {copied ? t('errors.api.diagnosticsCopied') : t('errors.api.copyDiagnostics')}
    </button>
  );
}

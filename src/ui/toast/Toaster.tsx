import { useEffect } from 'react';
import { Toaster as ToastHost } from 'sonner';
import { XIcon } from '#ui/icons/icons.ts';
import { useTranslation } from '#texts/texts.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { openToastsToKeyboard } from './toastFocus.ts';
import { useFrameMounted } from './toastPlace.ts';

const safeTop = 'var(--vl-native-safe-top, env(safe-area-inset-top))';

const edge = `max(16px, ${safeTop})`;

/** Where the toasts of one provider appear. */
export function Toaster({ id }: { id: string }) {
  const { t } = useTranslation();
  const { appearance } = useSkinContext();
  const framed = useFrameMounted();
  useEffect(openToastsToKeyboard, []);
  return (
    <ToastHost
      id={id}
      theme={appearance}
      position={framed ? 'bottom-right' : 'top-center'}
      offset={
        framed
          ? { bottom: 'var(--vl-ui2-toast-bottom, 116px)', right: '20px' }
          : `max(24px, ${safeTop})`
      }
      mobileOffset={{ top: edge, bottom: edge, left: '16px', right: '16px' }}
      visibleToasts={1}
      closeButton
      customAriaLabel={t('topbar.notifications')}
      icons={{ close: <XIcon size={14} /> }}
      toastOptions={{
        unstyled: true,
        closeButtonAriaLabel: t('common.close'),
        classNames: {
          toast: 'vl-toast',
          content: 'vl-toast__content',
          icon: 'vl-toast__mark',
          closeButton: 'vl-toast__close',
        },
      }}
    />
  );
}

/*
 * Passes a share link to WeChat through the native plugin, either as a card for a contact or by
 * launching the mini program. A click first makes sure that the mini program version is known,
 * then builds the link from the props and calls one of the two plugin functions. A failure at
 * either step ends in a toast.
 */
import { useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { shareApi } from '#models/shares/api.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { ShareTile } from '../sheet/ShareTile.tsx';
import { openMiniProgramCard, shareMiniProgramCard } from './plugin.ts';

const WechatGlyph = ({ size }: { size: number }) => (
  <svg width={size} height={size} viewBox="0 0 24 24" fill="currentColor" aria-hidden>
    <path d="M9.2 3.5C4.9 3.5 1.5 6.3 1.5 9.8c0 2 1.1 3.7 2.8 4.9l-.7 2.2 2.6-1.3c.8.2 1.6.4 2.5.4-.1-.5-.2-1-.2-1.5 0-3.5 3.3-6.2 7.3-6.2h.6C15.5 5.5 12.6 3.5 9.2 3.5Zm-2.6 5a1 1 0 1 1 0-2 1 1 0 0 1 0 2Zm5.1 0a1 1 0 1 1 0-2 1 1 0 0 1 0 2Z" />
    <path d="M22.5 14.4c0-2.9-2.9-5.2-6.4-5.2s-6.4 2.3-6.4 5.2 2.9 5.2 6.4 5.2c.7 0 1.4-.1 2.1-.3l2.2 1.2-.6-1.9c1.6-1 2.7-2.5 2.7-4.2Zm-8.5-1a.9.9 0 1 1 0-1.8.9.9 0 0 1 0 1.8Zm4.2 0a.9.9 0 1 1 0-1.8.9.9 0 0 1 0 1.8Z" />
  </svg>
);

interface WechatShareButtonProps {
  token: string;
  url: string;
  title: string;
  disabled: boolean;
  /** Whether to send the link to a contact, or to open it in the mini program on this device. */
  action?: 'share' | 'open';
}

/**
 * Reads the code from a failure of any shape: the optional chaining also accepts a thrown null or
 * undefined. Errors created in plugin.ts itself carry no code and so get the general message.
 */
const isMissingWechat = (failure: unknown): boolean =>
  (failure as { code?: unknown } | undefined)?.code === 'WECHAT_NOT_INSTALLED';

/** Passes a link to WeChat, which opens it in its mini program. */
export function WechatShareButton({
  token,
  url,
  title,
  disabled,
  action = 'share',
}: WechatShareButtonProps) {
  const { t } = useTranslation();
  const show = useToast();
  const [busy, run] = useOneAtATime();
  /** Version of the mini program that can open the link. Loaded at the first click. */
  const version = useRef<string>(undefined);
  const opens = action === 'open';

  const handOver = () =>
    run(async () => {
      try {
        // The request runs only while the ref is empty. If it fails, nothing is assigned, so the
        // next click asks again; after a success, later clicks go straight to the plugin.
        version.current ??= (await shareApi.getShareMiniProgramCode(token)).version;
        const link = { token, url, title, version: version.current };
        await (opens ? openMiniProgramCard(link) : shareMiniProgramCard(link));
      } catch (failure) {
        // The fallback message depends on the action, but a missing WeChat has the same message
        // for both.
        const messageKey = opens ? 'detail.miniProgramOpenFailed' : 'detail.wechatShareFailed';
        show(t(isMissingWechat(failure) ? 'login.wechatNotInstalled' : messageKey), 'error');
      }
    });

  if (opens)
    return (
      <Button
        variant="secondary"
        loading={busy}
        disabled={disabled}
        onClick={() => void handOver()}
      >
        <WechatGlyph size={16} />
        {t('detail.miniProgramOpen')}
      </Button>
    );
  return (
    <ShareTile
      icon={<WechatGlyph size={22} />}
      label={t('detail.wechatShare')}
      busy={busy}
      disabled={disabled}
      onClick={() => void handOver()}
    />
  );
}

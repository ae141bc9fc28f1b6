import { useRef } from 'react';
import { shareApi } from '#records/shares/api.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { ShareTile } from '../sheet/ShareTile.tsx';
import { openMiniProgramCard, shareMiniProgramCard } from './plugin.ts';
import { WechatGlyph } from './WechatGlyph.tsx';

interface WechatShareButtonProps {
  token: string;
  url: string;
  title: string;
  disabled: boolean;
  /** Sends the link to somebody, or opens it here. */
  action?: 'share' | 'open';
}

const isMissingWechat = (failure: unknown): boolean =>
  (failure as { code?: unknown } | undefined)?.code === 'WECHAT_NOT_INSTALLED';

/** Hands a link over to WeChat, which shows it in its mini program. */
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
  /** Told once for a link. */
  const version = useRef<string>(undefined);
  const opens = action === 'open';

  const handOver = () =>
    run(async () => {
      try {
        version.current ??= (await shareApi.getShareMiniProgramCode(token)).version;
        const link = { token, url, title, version: version.current };
        await (opens ? openMiniProgramCard(link) : shareMiniProgramCard(link));
      } catch (failure) {
        const told = opens ? 'detail.miniProgramOpenFailed' : 'detail.wechatShareFailed';
        show(t(isMissingWechat(failure) ? 'login.wechatNotInstalled' : told), 'error');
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

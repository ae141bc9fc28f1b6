import { useState } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { GlassIconButton } from '#ui/common/GlassIconButton.tsx';
import { useOutsidePress } from '#ui/environment/useOutsidePress.ts';
import { ArrowRightIcon, Share2Icon } from '#ui/icons/icons.ts';

interface ShareButtonProps {
  /** Undefined while the user has no persona to share. */
  onShare?: () => void;
  /** Starts the questions for a persona. */
  onBegin: () => void;
}

/** Shares the persona. If the user has no persona yet, the button offers to create one. */
export function ShareButton({ onShare, onBegin }: ShareButtonProps) {
  const [isHinting, setHinting] = useState(false);
  const around = useOutsidePress(isHinting, () => setHinting(false));
  return (
    <div {...around} className="relative">
      <GlassIconButton
        tone="quiet"
        className="vl-reach relative grid size-9 place-items-center rounded-full"
        aria-label="分享画像"
        aria-expanded={onShare ? undefined : isHinting}
        onClick={onShare ?? (() => setHinting(!isHinting))}
      >
        <Share2Icon size={17} />
      </GlassIconButton>
      {isHinting && (
        <output className="vl-card absolute top-full right-0 z-10 mt-2 grid w-64 gap-2 p-4 shadow-lg">
          <b>还没有画像可以分享</b>
          <span className="text-sm text-muted">先花 1 分钟生成吧</span>
          <Button
            size="sm"
            onClick={() => {
              setHinting(false);
              onBegin();
            }}
          >
            去生成我的画像
            <ArrowRightIcon size={14} />
          </Button>
        </output>
      )}
    </div>
  );
}

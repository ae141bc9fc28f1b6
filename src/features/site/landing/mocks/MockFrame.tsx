import type { ReactNode } from 'react';
import './mocks.css';
import { IconButton } from '#ui/base/IconButton.tsx';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import { useTranslation } from '#texts/texts.ts';
import { Connector } from './Connector.tsx';
import { MockStatus } from './MockStatus.tsx';
import { type MockSection, MockTree } from './MockTree.tsx';
import type { MockLoop } from './useMockLoop.ts';

interface MockFrameProps {
  loop: MockLoop;
  startSeconds: number;
  transcript: ReactNode;
  title: string;
  sections: readonly MockSection[];
  /** What the scene ends with. */
  children?: ReactNode;
}

/** The window in which a scene plays: what people say, and beside it the summary that grows out of it. */
export function MockFrame({
  loop: { frame, split, view, faded, count, step, started, paused, togglePause },
  startSeconds,
  transcript,
  title,
  sections,
  children,
}: MockFrameProps) {
  const { t } = useTranslation();
  return (
    <figure
      ref={frame}
      className="vl-mock vl-card"
      data-phase={view.recap ? 'recap' : view.wrapped ? 'wrapped' : 'live'}
      data-faded={faded || undefined}
      data-still={!started || undefined}
    >
      <header className="vl-mock__bar">
        <MockStatus wrapped={view.wrapped} startSeconds={startSeconds} paused={paused} />
        <IconButton
          className="vl-reach -mr-2 ml-auto size-8 transition-colors hover:text-ink"
          aria-label={t(paused ? 'info.mock.play' : 'info.mock.pause')}
          onClick={togglePause}
        >
          <PlaybackGlyph playing={!paused} size={14} />
        </IconButton>
      </header>
      <div className="vl-mock__stage">
        <div ref={split} className="vl-mock__split" aria-hidden={view.recap}>
          <div>
            <p className="vl-mock__caption">{t('info.mock.transcriptCol')}</p>
            <div className="vl-mock__transcript">{transcript}</div>
          </div>
          <div>
            <p className="vl-mock__caption">
              {t(view.wrapped ? 'info.mock.summaryColFinal' : 'info.mock.summaryCol')}
            </p>
            <MockTree title={title} sections={sections} view={view} />
          </div>
        </div>
        {children}
      </div>
      {step?.kind === 'node' && <Connector key={count} frame={frame} node={step} />}
    </figure>
  );
}

/*
 * Lays out a mock scene from the state that `useMockLoop` returns: a status bar with a pause
 * button, the transcript, and the summary tree. The caller cuts the transcript to length itself,
 * but passes the whole summary, which `MockTree` cuts to what the view allows. The frame also
 * attaches the three refs with which the loop watches visibility, notices use and fixes the
 * height. While the latest step is a node step, `Connector` links its transcript line to its point
 * through their `data-line` and `data-node` attributes.
 */
import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';
import { drawTreeLines } from '#features/summary/tree/attachTreePainter.ts';
import './mocks.css';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ChevronUpIcon, FileTextIcon, ListChecksIcon } from '#ui/icons/icons.ts';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import { connectorPath } from './connectorPath.ts';
import { MockStatus } from './MockStatus.tsx';
import type { MockNodeStep, MockViewState } from './mockSteps.ts';
import type { MockLoop } from './useMockLoop.ts';

interface ConnectorProps {
  frame: RefObject<HTMLElement | null>;
  node: MockNodeStep;
}

/** Draws a line from the transcript to the new point in the summary. */
function Connector({ frame, node }: ConnectorProps) {
  const curve = useRef<SVGPathElement>(null);
  // A layout effect runs when the new point is in the DOM but not yet painted, so the curve can be
  // measured and shown in the same frame as the point.
  useLayoutEffect(() => {
    // `connectorPath` returns undefined if the line or the point isn't in the frame. The empty
    // path then draws nothing.
    curve.current!.setAttribute('d', connectorPath(frame.current!, node) ?? '');
  }, [frame, node]);
  return (
    <svg className="vl-mock__connector" aria-hidden>
      <path ref={curve} pathLength={1} />
    </svg>
  );
}

interface MockNode {
  text: string;
  /** Shown in small print below the text. */
  note?: string;
}

interface MockSection {
  /**
   * Also the React key of the section, so the headings of one scene must differ. The same holds
   * for the texts of the points within a section.
   */
  heading: string;
  /**
   * The full list, in the order in which the steps reveal it. A point's position here is the
   * `index` of its node step.
   */
  nodes: readonly MockNode[];
}

interface MockTreeProps {
  title: string;
  sections: readonly MockSection[];
  view: MockViewState;
}

/** Shows a summary that grows point by point. */
function MockTree({ title, sections, view }: MockTreeProps) {
  // At the start of each repeat no step counts yet, so the tree is removed. It mounts again with
  // the root step, and `drawTreeLines` is then called for the new element.
  if (!view.root && view.sections === 0) return null;
  // For example, after six steps of the conference scene the view has `sections` 1 and `nodes` [2,
  // 0]: one heading with two points. The second point has `data-node` "0-1", the name by which
  // `connectorPath` finds it.
  return (
    <div
      ref={drawTreeLines}
      data-vl-tree="flow"
      // This key only chooses the colours of the branches.
      data-vl-tree-key="promo-ch1"
    >
      <p data-vl-tree="root">
        <FileTextIcon size={16} data-vl-tree="anchor" />
        {title}
      </p>
      <div data-vl-tree="branches">
        {sections.slice(0, view.sections).map(({ heading, nodes }, section) => (
          <div key={heading} data-vl-tree="section">
            <p data-vl-tree="heading">
              <ListChecksIcon size={15} data-vl-tree="anchor" />
              <span className="flex-1">{heading}</span>
              <ChevronUpIcon size={14} className="text-faint" />
            </p>
            <ul data-vl-tree="content">
              {nodes.slice(0, view.nodes[section]).map(({ text, note }, index) => (
                <li
                  key={text}
                  data-vl-tree="row"
                  data-node={`${section}-${index}`}
                  data-active={
                    (view.active?.section === section && view.active.index === index) || undefined
                  }
                >
                  {text}
                  {note && <small>{note}</small>}
                </li>
              ))}
            </ul>
          </div>
        ))}
      </div>
    </div>
  );
}

interface MockFrameProps {
  loop: MockLoop;
  /**
   * Read only when the clock mounts; a later change doesn't move a running clock.
   */
  startSeconds: number;
  transcript: ReactNode;
  title: string;
  sections: readonly MockSection[];
  /** Shown over the scene when it ends. */
  children?: ReactNode;
}

/** Shows a scene: the transcript of a conversation, and beside it the summary that grows from it. */
export function MockFrame({
  loop: { frame, stage, split, view, faded, count, step, started, paused, togglePause },
  startSeconds,
  transcript,
  title,
  sections,
  children,
}: MockFrameProps) {
  const { t } = useTranslation();
  // `recap` is tested before `wrapped`, because `wrapped` stays true once the recap is shown. `||
  // undefined` leaves an attribute out instead of writing "false". The connector has `count` as
  // its key, so each node step gets a new element rather than a changed path.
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
      <div ref={stage} className="vl-mock__stage">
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

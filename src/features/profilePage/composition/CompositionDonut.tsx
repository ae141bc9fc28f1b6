/*
 * Draws the shares as arcs on a canvas of 200 by 200 units and prints the selected one in the
 * middle. `layoutCompositionArcs` turns the shares into angles, and `pointOnArc` turns these into
 * the coordinates for each path and its gradient. The caller owns the selection: a click on an arc
 * calls `onSelect`, and a new `selected` changes the highlight and the text. For screen readers,
 * the ring is a single image labelled with the selected share.
 */
import { useId } from 'react';
import type { ConversationFunction } from '#features/profile/conversationComposition.ts';
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import {
  arcRadius,
  compositionToneClasses,
  type FunctionShare,
  layoutCompositionArcs,
  pointOnArc,
} from './compositionArcs.ts';

interface CompositionDonutProps {
  shares: readonly FunctionShare[];
  /**
   * Must occur in `shares`; otherwise the lookup finds nothing and reading `percent` throws.
   */
  selected: ConversationFunction;
  onSelect: (selected: ConversationFunction) => void;
}

/** Shows the shares as a ring, with the selected share as text in its middle. */
export function CompositionDonut({ shares, selected, onSelect }: CompositionDonutProps) {
  const { t } = useTranslation();
  // Ids of gradients are shared by the whole document, so each ring needs its own prefix.
  // Punctuation that `useId` may return is removed, because the id is also used inside
  // `url(#...)`.
  const id = useId().replaceAll(/[^\w-]/g, '');
  const { percent } = shares.find((share) => share.function === selected)!;
  const name = t(`profile.composition.functions.${selected}`);
  const label = `${name} ${formatPercent(percent)}`;
  return (
    <div className="vl-donut" role="img" aria-label={label} data-kind="donut">
      <svg viewBox="0 0 200 200" aria-hidden>
        <circle cx={100} cy={100} r={95} pathLength={80} className="vl-donut__dial" />
        {layoutCompositionArcs(shares).map(({ function: purpose, from, to }, index) => {
          // The two ends serve both the path and the gradient, whose colours run along the
          // straight line between them. The path sets its large-arc flag above 180 degrees, as SVG
          // would otherwise take the shorter way round: a span of 270 gets 1, a span of 90 gets 0.
          // Spans of 1 degree or less get no knob.
          const [start, end] = [pointOnArc(from), pointOnArc(to)];
          // Undefined instead of false, since React would write `data-on="false"`, which a
          // selector for the mere attribute also matches.
          const isOn = purpose === selected || undefined;
          return (
            <g key={purpose} className={compositionToneClasses[purpose]}>
              <linearGradient
                id={`${id}-${purpose}`}
                gradientUnits="userSpaceOnUse"
                x1={start.x}
                y1={start.y}
                x2={end.x}
                y2={end.y}
              >
                <stop offset={0} className="vl-composition-start" />
                <stop offset={0.55} className="vl-composition-middle" />
                <stop offset={1} className="vl-composition-end" />
              </linearGradient>
              <path
                className="vl-donut__arc"
                d={`M${start.x} ${start.y}A${arcRadius} ${arcRadius} 0 ${to - from > 180 ? 1 : 0} 1 ${end.x} ${end.y}`}
                pathLength={1}
                stroke={`url(#${id}-${purpose})`}
                style={{ '--pd-i': index }}
                data-on={isOn}
                onClick={() => onSelect(purpose)}
              />
              {to - from > 1 && (
                <circle cx={end.x} cy={end.y} r={4.4} className="vl-donut__knob" data-on={isOn} />
              )}
            </g>
          );
        })}
      </svg>
      <p className={`vl-donut__readout ${compositionToneClasses[selected]}`}>
        <b>{formatPercent(percent)}</b>
        <span>{name}</span>
      </p>
    </div>
  );
}

import { useTranslation } from '#i18n/texts.ts';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { type AttentionTerm, fitAttentionBubbles, layoutAttentionBubbles } from './bubbleLayout.ts';

interface AttentionChipsProps {
  axisName: string;
  terms: readonly AttentionTerm[];
}

const topTerms = 3;

/** Lists the terms of a topic, beginning with the most important ones. */
function AttentionChips({ axisName, terms }: AttentionChipsProps) {
  const { t } = useTranslation();
  return (
    <ul
      className="vl-attention-chips"
      aria-label={t('profile.attentionCloudAria', { name: axisName })}
    >
      {terms
        .toSorted((one, other) => other.weight - one.weight)
        .map(({ term, mention_count }, index) => (
          <li key={term} data-top={index < topTerms || undefined}>
            {term}
            {mention_count > 0 && <small>{mention_count}</small>}
          </li>
        ))}
    </ul>
  );
}

interface AttentionBubbleCloudProps {
  axis: { id: string; name: string; terms: readonly AttentionTerm[] };
  canvasHeight?: number;
}

const leastWidth = 440;

/**
 * Returns the positions of the bubbles. In a narrow element, few bubbles would fit beside each other, so their positions
 * are calculated for a wider element and then scaled down.
 */
function scaledBubbles(
  { id, terms }: AttentionBubbleCloudProps['axis'],
  width: number,
  height: number,
) {
  const scale = Math.min(1, width / leastWidth);
  const canvas = {
    width: width / scale,
    height: height / scale,
    seed: id,
    smallestFont: 12 / scale,
  };
  const fitted = fitAttentionBubbles(layoutAttentionBubbles(terms, canvas), canvas.height);
  return {
    scale,
    height: fitted.height * scale,
    bubbles: fitted.bubbles.map((bubble) => ({
      ...bubble,
      x: bubble.x * scale,
      y: bubble.y * scale,
      radius: bubble.radius * scale,
      fontSize: bubble.fontSize * scale,
    })),
  };
}

/** Shows the terms of a topic as bubbles, which the active skin draws. */
function DrawnBubbles({ axis, canvasHeight }: Required<AttentionBubbleCloudProps>) {
  const [measure, measuredWidth] = useElementWidth();
  const width = measuredWidth || leastWidth;
  const { scale, height, bubbles } = scaledBubbles(axis, width, canvasHeight);
  return (
    <div ref={measure} style={{ '--vl-cloud-scale': scale }}>
      <SkinSlot
        name="profile.attention.cloud"
        axisName={axis.name}
        bubbles={bubbles}
        width={width}
        height={height}
      />
    </div>
  );
}

/** Shows the terms of a topic as bubbles if the active skin can draw them, or else as a list. */
export function AttentionBubbleCloud({ axis, canvasHeight = 520 }: AttentionBubbleCloudProps) {
  const { t } = useTranslation();
  const isDrawn = 'profile.attention.cloud' in useSkinContext().slots;
  if (axis.terms.length === 0)
    return <p className="text-sm text-muted">{t('profile.attentionTermsEmpty')}</p>;
  if (isDrawn) return <DrawnBubbles axis={axis} canvasHeight={canvasHeight} />;
  return <AttentionChips axisName={axis.name} terms={axis.terms} />;
}

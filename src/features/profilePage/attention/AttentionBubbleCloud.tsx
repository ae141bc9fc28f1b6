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
 * Returns the positions of the bubbles. For a narrow element, they are calculated for a wider one and then scaled down.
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

/** Shows the terms of a topic as bubbles if the active skin can draw them, or else as a list. */
export function AttentionBubbleCloud({ axis, canvasHeight = 520 }: AttentionBubbleCloudProps) {
  const { t } = useTranslation();
  const [measure, measured] = useElementWidth();
  const isDrawn = 'profile.attention.cloud' in useSkinContext().slots;
  const width = measured || leastWidth;
  const cloud = isDrawn ? scaledBubbles(axis, width, canvasHeight) : undefined;
  if (axis.terms.length === 0)
    return <p className="text-sm text-muted">{t('profile.attentionTermsEmpty')}</p>;
  return (
    <div ref={measure} style={{ '--vl-cloud-scale': cloud?.scale }}>
      {cloud ? (
        <SkinSlot
          name="profile.attention.cloud"
          axisName={axis.name}
          bubbles={cloud.bubbles}
          width={width}
          height={cloud.height}
        />
      ) : (
        <AttentionChips axisName={axis.name} terms={axis.terms} />
      )}
    </div>
  );
}

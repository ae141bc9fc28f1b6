import { type ComponentProps, useId } from 'react';
import type { AnswerScale, ScaleQuestion } from '#features/profile/persona/persona.ts';
import { Range } from '#ui/common/Range.tsx';
import { fiveStopValues, leanOf, nearestStop } from './fiveStops.ts';
import './questions.css';

interface FiveStopSliderProps extends Omit<ComponentProps<typeof Range>, 'onChange'> {
  min: number;
  max: number;
  onChange: (value: number) => void;
}

/** Shows a slider with five positions, which are spread over the scale. */
function FiveStopSlider({ min, max, value, onChange, ...attributes }: FiveStopSliderProps) {
  const stops = fiveStopValues(min, max);
  return (
    <span className="vl-stops">
      {stops.map((stop) => (
        <i key={stop} />
      ))}
      <Range
        {...attributes}
        min={0}
        max={4}
        step={1}
        value={nearestStop(stops, value)}
        onChange={(event) => onChange(stops[Number(event.target.value)]!)}
      />
    </span>
  );
}

interface TendencyQuestionProps {
  question: ScaleQuestion;
  scale: AnswerScale;
  value: number;
  disabled?: boolean;
  /** Returns the answer as text for screen readers. `pole` is the label of the side to which the answer leans. */
  valueText: (pole?: string) => string;
  onChange: (value: number) => void;
}

/** Shows a question with a slider between two opposite answers. */
export function TendencyQuestion({
  question: { prompt, left_label, right_label },
  scale: { min_value: min, max_value: max },
  value,
  disabled,
  valueText,
  onChange,
}: TendencyQuestionProps) {
  const id = useId();
  const lean = leanOf(value, min, max);
  const pole = { left: left_label, mid: undefined, right: right_label }[lean];
  return (
    <li className="vl-tendency">
      <label htmlFor={id}>{prompt}</label>
      <FiveStopSlider
        id={id}
        min={min}
        max={max}
        value={value}
        disabled={disabled}
        aria-valuetext={valueText(pole)}
        onChange={onChange}
      />
      <p aria-hidden>
        <span data-on={lean === 'left' || undefined}>{left_label}</span>
        <span data-on={lean === 'right' || undefined}>{right_label}</span>
      </p>
    </li>
  );
}

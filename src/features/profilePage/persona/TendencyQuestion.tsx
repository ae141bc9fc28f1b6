import { useId } from 'react';
import { FiveStopSlider } from './FiveStopSlider.tsx';
import { leanOf } from './fiveStops.ts';
import type { AnswerScale, ScaleQuestion } from '#features/profile/persona/persona.ts';
import './questions.css';

interface TendencyQuestionProps {
  question: ScaleQuestion;
  scale: AnswerScale;
  value: number;
  disabled?: boolean;
  /** What a screen reader says of the answer, given the pole to which it leans. */
  valueText: (pole?: string) => string;
  onChange: (value: number) => void;
}

/** A question that is answered between two poles. */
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
    <li className="vl-tendency" data-lean={lean}>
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

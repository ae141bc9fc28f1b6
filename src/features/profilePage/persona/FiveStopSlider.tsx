/*
 * Puts a range input over five marks and translates in both directions. The input only knows the
 * positions 0 to 4, while the caller passes and receives values on its own scale.
 */
import type { ComponentProps } from 'react';
import { Range } from '#ui/common/Range.tsx';
import { fiveStopValues, nearestStop } from './fiveStops.ts';
import './questions.css';

interface FiveStopSliderProps extends Omit<ComponentProps<typeof Range>, 'onChange'> {
  min: number;
  max: number;
  onChange: (value: number) => void;
}

/** A slider with five places, whatever the scale behind it. */
export function FiveStopSlider({ min, max, value, onChange, ...attributes }: FiveStopSliderProps) {
  // The list serves both directions: `nearestStop` turns the value into a position, and the
  // position chosen by the user is the index of the value to report. Position 4 reports
  // `stops[4]`.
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

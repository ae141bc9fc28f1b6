/*
 * Shows persona types as a grid of buttons below a row of filter chips. The filter is local state,
 * while the chosen type belongs to the parent and changes only through its callback. The two are
 * independent, so filtering never changes the choice, even when it hides the chosen card.
 */
import { useState } from 'react';
import { PersonaMascot } from './PersonaMascot.tsx';
import {
  animalName,
  personaAdjectives,
  personaAnimals,
  type PersonaType,
  personaTypes,
} from './personaTypes.ts';

interface FilterChip {
  /**
   * Either 'all' or the code of an adjective. It is the React key of the chip and the value stored
   * as the filter, so it must be unique.
   */
  value: string;
  label: string;
  meta: string;
  /**
   * Absent for the 'all' chip, which is therefore drawn without a dot.
   */
  tone?: string;
}

/**
 * Built once at module load. A final 的 is cut from the adjective, so that 安静的 would become 安静.
 * `personaAnimals` needs an entry for each adjective code, because reading J or P from a missing
 * one would throw during the import.
 */
const adjectiveFilterChips: readonly FilterChip[] = [
  { value: 'all', label: '全部', meta: String(personaTypes.length) },
  ...personaAdjectives.map(({ code, name, tone }) => ({
    value: code,
    label: name.replace(/的$/, ''),
    meta: `· ${personaAnimals[code]!.J} / ${personaAnimals[code]!.P}`,
    tone,
  })),
];

interface PersonaGalleryProps {
  /**
   * Compared by identity with the entries of `personaTypes`, so a copy would leave all cards
   * unpressed.
   */
  chosen: PersonaType;
  onChoose: (type: PersonaType) => void;
}

/** Shows all persona types, which can be filtered by their adjective. */
export function PersonaGallery({ chosen, onChoose }: PersonaGalleryProps) {
  const [filter, setFilter] = useState('all');
  // The 'all' filter matches the first element of the array for each type, and any other filter
  // matches only types whose adjective has that code.
  const shown = personaTypes.filter(({ adjective }) => ['all', adjective.code].includes(filter));
  return (
    <section id="atlas" aria-label="32 型图鉴" lang="zh-CN" className="grid scroll-mt-6 gap-6">
      <header className="grid gap-2">
        <p className="text-xs font-medium text-muted">人格图鉴 · 32 型</p>
        <h2 className="text-2xl font-semibold text-balance">每一种你，都有一只小动物陪着</h2>
        <p className="text-muted">形容词说「怎么与世界相处」，名词说「怎么处理信息与行动」</p>
        <fieldset aria-label="按形容词筛选" className="mt-2 flex flex-wrap gap-2">
          {adjectiveFilterChips.map(({ value, label, meta, tone }) => (
            <button
              key={value}
              type="button"
              className="vl-persona-filter"
              data-tone={tone}
              aria-pressed={filter === value}
              onClick={() => setFilter(value)}
            >
              {tone && <i className="vl-tone-dot" />}
              {label}
              <span className="text-xs text-muted">{meta}</span>
            </button>
          ))}
        </fieldset>
      </header>
      <ul className="grid grid-cols-2 gap-3 sm:grid-cols-3 xl:grid-cols-4">
        {shown.map((type) => (
          <li key={type.code}>
            <button
              type="button"
              className="vl-persona-type"
              data-tone={type.adjective.tone}
              aria-pressed={type === chosen}
              onClick={() => onChoose(type)}
            >
              <PersonaMascot type={type} className="aspect-square w-full object-contain" />
              <span className="vl-persona-type__adjective">{type.adjective.name}</span>
              <b>{type.noun.name}</b>
              <span className="text-xs text-muted">
                {type.code} · {animalName(type)}
              </span>
            </button>
          </li>
        ))}
      </ul>
    </section>
  );
}

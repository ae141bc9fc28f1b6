/*
 * Holds the texts of the conference scene: one fixed transcript, and a summary for each language
 * of the page. `ConferenceMock` reveals both in step with `conferenceSteps`, which refers to lines
 * and points by position, so a change in order or number here needs a matching change there.
 */
import type { LanguageCode } from '#i18n/supportedLanguages.ts';

/**
 * The transcript of the sample conference. It is the same in every language of the page, because each speaker uses
 * their own.
 */
export const conferenceLines = [
  {
    speaker: 'Lucía Ferrer',
    code: 'es',
    text: 'Propongo una base común para medir el riesgo de calor, así podremos comparar los resultados entre ciudades.',
  },
  {
    speaker: 'Tomás Andrade',
    code: 'pt',
    text: 'Concordo. E os moradores devem ajudar a escolher as áreas de teste, porque sabem onde faz mais calor.',
  },
  {
    speaker: 'Grace Okafor',
    code: 'en',
    text: 'Let’s start with two residential blocks in each city, so that the local teams can keep up.',
  },
  {
    speaker: 'Camille Laurent',
    code: 'fr',
    text: 'D’accord. Dans six semaines, nous partagerons les résultats, ce qui a marché et ce qu’il faut améliorer.',
  },
] as const;

/**
 * One summary in one language. Its texts also serve as React keys, so the two headings must
 * differ, and so must the points under the same heading.
 */
interface ConferenceSummary {
  title: string;
  /**
   * Exactly two, because the steps of the scene open section 0 and section 1.
   */
  headings: readonly [agreements: string, actions: string];
  /** Two agreements, followed by the actions. */
  points: readonly string[];
}

export const conferenceSummaryContent: Record<LanguageCode, ConferenceSummary> = {
  en: {
    title: 'Cities and heat',
    headings: ['Agreed', 'Next'],
    points: [
      'One baseline for heat risk in all cities',
      'Residents help choose the test areas',
      'Begin with two residential blocks per city',
      'Share results and lessons in six weeks',
    ],
  },
  zh: {
    title: '城市与高温',
    headings: ['共识', '接下来'],
    points: [
      '各城市用同一套高温风险基准',
      '由居民一起挑选试点区域',
      '每座城市先从两个居民街区做起',
      '六周后分享结果和改进之处',
    ],
  },
  ja: {
    title: '都市と暑さ',
    headings: ['合意', '次にすること'],
    points: [
      '暑さのリスクを全都市で同じ基準で測る',
      '試験区域は住民と一緒に選ぶ',
      '各都市で住宅街2区画から始める',
      '6週間後に結果と改善点を共有する',
    ],
  },
  ko: {
    title: '도시와 더위',
    headings: ['합의', '다음 할 일'],
    points: [
      '모든 도시가 같은 기준으로 더위 위험을 평가',
      '시험 구역은 주민과 함께 선정',
      '도시마다 주거 블록 두 곳에서 시작',
      '6주 뒤 결과와 개선점 공유',
    ],
  },
  es: {
    title: 'Ciudades y calor',
    headings: ['Acuerdos', 'Próximos pasos'],
    points: [
      'Una misma base para medir el riesgo de calor',
      'Los vecinos ayudan a elegir las zonas de prueba',
      'Empezar con dos manzanas por ciudad',
      'Compartir resultados y mejoras en seis semanas',
    ],
  },
  fr: {
    title: 'Les villes et la chaleur',
    headings: ['Convenu', 'À venir'],
    points: [
      'Une même base pour évaluer le risque de chaleur',
      'Les habitants aident à choisir les zones de test',
      'Commencer par deux îlots d’habitation par ville',
      'Partager résultats et leçons dans six semaines',
    ],
  },
};

/*
 * Holds the ready-made skills as fixed data: the same three in each of the six languages. The
 * inner key is both the name and the `libraryId` of a skill, so it must be spelt alike in all
 * languages and stay as it is. If `agenda` were renamed, copies that users have installed would no
 * longer count as installed. The compiler demands an entry for each language, but the inner keys
 * are plain strings, so a skill that is absent from one language goes unnoticed.
 */
import type { LanguageCode } from '#i18n/supportedLanguages.ts';

/**
 * The texts of one skill in one language. Installing copies them in the language of that request,
 * so a later edit here, or a change of language, does not reach copies that users already have.
 */
interface SkillTexts {
  /**
   * Belongs to the library listing only: `put` does not copy it to the user's skill. Skills that
   * belong together need exactly the same word within a language, such as “Meetings” for
   * `follow-up` and `agenda`.
   */
  category: string;
  /**
   * Free to differ between languages, unlike the key, since nothing looks a skill up by its title.
   */
  title: string;
  /**
   * Tells the user what the skill yields, in a short sentence or phrase.
   */
  description: string;
  /**
   * Worded as an order, in contrast to the description. The French and Korean ones use the
   * familiar form, although the assistant's answers to the user are polite.
   */
  instructions: string;
}

/** Ready-made skills in each language, by the name with which the user calls them. */
export const skillLibrary: Record<LanguageCode, Record<string, SkillTexts>> = {
  en: {
    'follow-up': {
      category: 'Meetings',
      title: 'Follow-up message',
      description: 'A short message to everyone who took part.',
      instructions: 'Write what was decided, who does what and by when. Keep it under ten lines.',
    },
    agenda: {
      category: 'Meetings',
      title: 'Next agenda',
      description: 'An agenda out of what is still open.',
      instructions: 'Collect the open questions, the most urgent first, and give each a time.',
    },
    quotes: {
      category: 'Research',
      title: 'Quotes for a report',
      description: 'What people said, word for word.',
      instructions: 'List the strongest sentences with their speaker and where they were said.',
    },
  },
  es: {
    'follow-up': {
      category: 'Reuniones',
      title: 'Mensaje de seguimiento',
      description: 'Un mensaje breve para todos los participantes.',
      instructions:
        'Escribe qué se ha decidido, quién hace qué y para cuándo. No pases de diez líneas.',
    },
    agenda: {
      category: 'Reuniones',
      title: 'Próximo orden del día',
      description: 'Un orden del día con lo que sigue pendiente.',
      instructions:
        'Reúne las cuestiones pendientes, primero las más urgentes, y asigna un tiempo a cada una.',
    },
    quotes: {
      category: 'Investigación',
      title: 'Citas para un informe',
      description: 'Lo que se dijo, palabra por palabra.',
      instructions:
        'Haz una lista de las frases más contundentes e indica quién las dijo y en qué conversación.',
    },
  },
  fr: {
    'follow-up': {
      category: 'Réunions',
      title: 'Message de suivi',
      description: 'Un court message à tous les participants.',
      instructions:
        'Écris ce qui a été décidé, qui fait quoi et pour quand. Ne dépasse pas dix lignes.',
    },
    agenda: {
      category: 'Réunions',
      title: 'Prochain ordre du jour',
      description: 'Un ordre du jour tiré de ce qui reste en suspens.',
      instructions:
        'Rassemble les questions en suspens, les plus urgentes d’abord, et prévois une durée pour chacune.',
    },
    quotes: {
      category: 'Recherche',
      title: 'Citations pour un rapport',
      description: 'Ce qui a été dit, mot pour mot.',
      instructions:
        'Dresse la liste des phrases les plus marquantes, avec leur auteur et la conversation d’où elles viennent.',
    },
  },
  ja: {
    'follow-up': {
      category: '会議',
      title: 'フォローアップの連絡',
      description: '参加者全員に送る短いメッセージです。',
      instructions: '決まったこと、担当者、期限を書いてください。10行以内にまとめてください。',
    },
    agenda: {
      category: '会議',
      title: '次回の議題',
      description: '残っている課題から議題を作ります。',
      instructions: '未解決の課題を緊急度の高い順に集め、それぞれに時間を割り当ててください。',
    },
    quotes: {
      category: '調査',
      title: '報告書用の引用',
      description: '発言をそのまま書き出します。',
      instructions: '印象的な発言を、話した人とどの会話での発言かを添えて一覧にしてください。',
    },
  },
  ko: {
    'follow-up': {
      category: '회의',
      title: '후속 메시지',
      description: '참석자 모두에게 보내는 짧은 메시지입니다.',
      instructions: '결정된 내용과 담당자, 기한을 적어 줘. 열 줄을 넘기지 마.',
    },
    agenda: {
      category: '회의',
      title: '다음 안건',
      description: '아직 남은 문제로 안건을 만듭니다.',
      instructions: '해결되지 않은 문제를 급한 순서대로 모으고 각각 시간을 배정해 줘.',
    },
    quotes: {
      category: '조사',
      title: '보고서용 인용문',
      description: '사람들이 한 말을 그대로 옮깁니다.',
      instructions: '가장 인상적인 말을 골라 누가 어느 대화에서 했는지와 함께 정리해 줘.',
    },
  },
  zh: {
    'follow-up': {
      category: '会议',
      title: '会后跟进',
      description: '发给所有参会者的一条简短消息。',
      instructions: '写明决定了什么、谁负责什么、何时完成，不超过十行。',
    },
    agenda: {
      category: '会议',
      title: '下次议程',
      description: '根据未解决的事项拟定议程。',
      instructions: '汇总未解决的问题，最紧急的排在前面，并为每一项安排时间。',
    },
    quotes: {
      category: '调研',
      title: '报告引语',
      description: '逐字引用大家说过的话。',
      instructions: '列出最有分量的原话，并注明说话人和出处。',
    },
  },
};

import type { AssistantTexts } from './texts.ts';

export const ko: AssistantTexts = {
  help: '이 컴퓨터에는 질문에 답하는 언어 모델이 없습니다. 대화에서 단어를 찾아 주고, 다음과 같은 영어 요청을 처리합니다.',
  noFiles: '이 컴퓨터에서는 사진과 파일의 내용을 읽을 수 없습니다.',
  noWeb: '이 컴퓨터에서는 웹을 검색할 수 없습니다.',
  done: '완료했습니다.',
  found: '이 컴퓨터에는 질문에 답하는 언어 모델이 없습니다. 대신 대화에서 다음 내용을 찾았습니다.',
  notFound:
    '이 컴퓨터에는 질문에 답하는 언어 모델이 없습니다. 찾아본 대화에도 이 단어가 나오지 않습니다.',
  said: '이 컴퓨터에는 질문에 답하는 언어 모델이 없습니다. 대신 다음과 같은 말이 나왔습니다.',
  notSaid:
    '이 컴퓨터에는 질문에 답하는 언어 모델이 없습니다. 이 세션에서는 아직 아무도 이 단어를 말하지 않았습니다.',

  weeklyReport: '주간 보고서',
  weeklyReportIsWritten: '지난 7일간의 녹음과 할 일을 정리했습니다.',
  talks: '이야기한 내용',
  noTalks: '이번 주에는 녹음이 없습니다.',
  doneTodos: '한 일',
  noDoneTodos: '이번 주에 완료한 할 일이 없습니다.',
  stillOpen: '남은 일',
  noOpenTodos: '남은 할 일이 없습니다.',
  today: '오늘',
  nothingToday: '오늘은 일정이 없습니다.',
  todos: '할 일',
  noAppointment: '예정된 일정이 없습니다.',

  noMeeting: '아직 요약이 있는 회의가 없습니다.',
  nothingOpen: (meeting) => `‘${meeting}’에서 남은 문제가 없습니다.`,
  open: (meeting) => `‘${meeting}’에서 다음 안건으로 남은 내용입니다.`,
  thanks: (meeting) => `‘${meeting}’에 함께해 주셔서 감사합니다.`,
  next: '앞으로 할 일:',
  slides: (meeting) => `슬라이드: ${meeting}`,
  slidesAreWritten: (title) => `‘${title}’ 문서를 만들었습니다. 제목마다 새 슬라이드가 시작됩니다.`,
  nothingToDo: (meeting) => `‘${meeting}’에서 나온 할 일이 없습니다.`,
  allListed: (meeting) => `‘${meeting}’에서 나온 할 일은 모두 이미 목록에 있습니다.`,
  toDo: (meeting) =>
    `‘${meeting}’에서 나온 할 일입니다. 승인하기 전에는 아무것도 추가되지 않습니다.`,
};

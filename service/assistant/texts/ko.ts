/*
 * Holds the assistant's answers, headings and error reasons in Korean, in the formal style. Keys
 * and parameters match those of the other languages, and the sample request in `noNote` is English
 * here too.
 */
import type { AssistantTexts } from './texts.ts';

export const ko: AssistantTexts = {
  help: '이 컴퓨터에는 질문에 답하는 언어 모델이 없습니다. 대화에서 단어를 찾아 주고, 다음과 같은 영어 요청을 처리합니다.',
  noFiles: '이 컴퓨터에서는 사진과 파일의 내용을 읽을 수 없습니다.',
  noWeb: '이 컴퓨터에서는 웹을 검색할 수 없습니다.',
  done: '완료했습니다.',
  proposed: '이렇게 하려고 합니다. 승인하기 전에는 아무것도 바뀌지 않습니다.',
  remembered: '기억해 두겠습니다.',
  noNote: '메모에 적을 내용도 함께 써 주세요. 예: “Save as a note: the lathe needs two people”',
  // The object particle depends on the final sound of the word before it, which is unknown for a
  // title. It follows the fixed word “문서” instead, so “를” fits every title.
  written: (title) => `‘${title}’ 문서를 만들었습니다. 여기에서 읽고 수정할 수 있습니다.`,
  byAssistant: '어시스턴트가 작성했습니다.',
  folderHolds: '폴더에 있는 파일입니다.',
  folderFound: '폴더에서 다음 내용을 찾았습니다.',
  nothing: '없습니다.',
  // The reason forms its own sentence and gets its full stop here, as in “완료하지 못했습니다. 스크립트가
  // 실패했습니다.”
  failed: (reason) => `완료하지 못했습니다. ${reason}.`,
  reasons: {
    USER_TODO_ETAG_MISMATCH: '그사이에 내용이 변경되었습니다',
    404: '대상이 이미 삭제되었습니다',
    PROJECT_PERMISSION_DENIED: '프로젝트에서 맡은 역할로는 할 수 없습니다',
    PROJECT_FILE_NOT_SHARED: '이 파일은 컴퓨터 밖으로 공유할 수 없습니다',
    PROJECT_SCRIPTS_DISABLED: '이 프로젝트에서는 스크립트를 실행할 수 없습니다',
    PROJECT_SCRIPT_FAILED: '스크립트가 실패했습니다',
    PROJECT_DEVICE_UNAVAILABLE: '컴퓨터가 연결되어 있지 않습니다',
    PROJECT_FILE_EXISTS: '같은 이름의 파일이 이미 있습니다',
    PROJECT_FILE_NOT_FOUND: '컴퓨터에 해당 파일이 없습니다',
  },
  found: '이 컴퓨터에는 질문에 답하는 언어 모델이 없습니다. 대신 대화에서 다음 내용을 찾았습니다.',
  notFound:
    '이 컴퓨터에는 질문에 답하는 언어 모델이 없습니다. 찾아본 대화에도 이 단어가 나오지 않습니다.',
  said: '이 컴퓨터에는 질문에 답하는 언어 모델이 없습니다. 대신 다음과 같은 말이 나왔습니다.',
  notSaid:
    '이 컴퓨터에는 질문에 답하는 언어 모델이 없습니다. 이 세션에서는 아직 아무도 이 단어를 말하지 않았습니다.',

  weeklyReport: '주간 보고서',
  talks: '이야기한 내용',
  doneTodos: '한 일',
  stillOpen: '남은 일',
  today: '오늘',
  todos: '할 일',
  noAppointment: '예정된 일정이 없습니다.',

  noMeeting: '아직 요약이 있는 회의가 없습니다.',
  slides: (meeting) => `슬라이드: ${meeting}`,
  // “에서” has the same form after any final sound, so it can follow the title directly.
  nothingToDo: (meeting) => `‘${meeting}’에서 할 일에 추가할 내용이 없습니다.`,
  toDo: (meeting) =>
    `‘${meeting}’에서 나온 할 일입니다. 승인하기 전에는 아무것도 추가되지 않습니다.`,
};

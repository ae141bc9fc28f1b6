import type { ProfileTexts } from './texts.ts';

export const es: ProfileTexts = {
  tendency: {
    title: '¿Hacia dónde te inclinas?',
    description: 'Cinco preguntas, sin respuestas correctas ni incorrectas.',
  },
  questions: [
    {
      prompt: 'Tras una semana intensa, ¿qué te devuelve la energía?',
      poles: ['Estar con gente', 'Un rato a solas'],
    },
    {
      prompt: '¿Qué ves primero en algo nuevo?',
      poles: ['Adónde puede llevar', 'Hechos y detalles'],
    },
    {
      prompt: '¿Qué pesa más cuando decides?',
      poles: ['Las razones', 'Lo que importa a la gente'],
    },
    {
      prompt: '¿Cómo avanzas hacia una meta?',
      poles: ['Con pasos y fechas', 'Con un rumbo aproximado'],
    },
    {
      prompt: 'Tienes una idea. ¿Qué viene después?',
      poles: ['Probar algo pequeño', 'Pensarlo bien'],
    },
  ],
  goals: { title: '¿Qué quieres conseguir?', description: 'Elige todo lo que quieras.' },
  goalOptions: {
    learning: 'Aprender algo nuevo',
    creation: 'Crear algo',
    exploration: 'Explorar el mundo',
    work: 'Avanzar en el trabajo',
    habit: 'Crear un hábito',
    finance: 'Ordenar el dinero',
    health: 'Sentirme más sano',
    emotion: 'Vivir con más calma',
    relationship: 'Estar más cerca de la gente',
  },
  startingPoint: (goals) => `Quiero ${goals}.`,
  persona: {
    title: (animal, bent) => `El ${animal} ${bent}`,
    animals: {
      leopard: 'leopardo',
      cat: 'gato',
      fox: 'zorro',
      fawn: 'cervatillo',
      lion: 'león',
      pony: 'poni',
      polarBear: 'oso polar',
      samoyed: 'samoyedo',
    },
    bents: { NA: 'explorador', NM: 'soñador', SA: 'ágil', SM: 'atento' },
    clauses: {
      E: 'La gente te da energía',
      I: 'Las horas tranquilas te dan energía',
      T: ', las buenas razones te convencen',
      F: ', lo que importa a los demás te mueve',
      J: ' y un plan claro te lleva adelante.',
      P: ' y dejas sitio a las sorpresas.',
    },
    tags: {
      N: 'visión amplia',
      S: 'ojo para el detalle',
      T: 'mente clara',
      F: 'corazón cálido',
      J: 'con plan',
      P: 'improvisación',
      A: 'manos a la obra',
      M: 'reflexión',
    },
  },
  facts: {
    work: 'Trabajo',
    interests: 'Intereses',
    said: 'Con tus palabras',
    occupation: 'Profesión',
    industry: 'Sector',
  },
  insights: {
    topic: 'Vuelve una y otra vez',
    rhythm: 'Tu ritmo',
    recurring: (word, conversations) => `«${word}» salió en ${conversations} conversaciones`,
    moreRecorded: 'Grabaste más que la semana anterior',
    lessRecorded: 'Grabaste menos que la semana anterior',
  },
  sinceThen: (conversations) =>
    conversations === 1
      ? 'Una conversación desde entonces'
      : `${conversations} conversaciones desde entonces`,
  keywords: {
    work_efficiency: 'calendario plazo reunión horario recordatorio prioridad concentración notas',
    business_wealth: 'presupuesto precio cliente seguro factura ahorro alquiler contrato',
    learning_research: 'pregunta clase curso estudio investigación entrevista experimento examen',
    technology_frontier: 'aplicación servidor software robot batería datos sensor código',
    psychology_self: 'preocupación hábito paciencia confianza valor ánimo estrés descanso',
    sports_health: 'correr nadar caminar entrenamiento sueño médico yoga bicicleta',
    design_creation: 'boceto fotografía taller dibujo botón cartel color cerámica',
    film_reading: 'libro historia película novela capítulo cine poema biblioteca',
    emotion_social: 'amigo vecino fiesta mensaje invitación regalo disculpa gracias',
    family_companionship: 'marido mujer hijos madre padre abuela cumpleaños cena',
    travel_life: 'puerto barco tren finde jardín cocina montaña café',
    society_current_affairs:
      'elecciones clima voluntariado museo ayuntamiento periódico ley ciudad',
  },
};

import type { GuideText } from '../text.ts';

export const es: GuideText = {
  title: 'Cómo usar Kestrava',
  contents: 'Índice',
  sections: [
    {
      title: 'Los primeros minutos',
      lead: 'Hola, esto es Kestrava. Una sola cuenta, y todo lo que necesitas para trabajar con más seguridad.',
      steps: [
        'Entra con tu correo y tu contraseña.',
        'Crea un PIN, o usa tu huella o tu cara. La app te lo pide cuando vuelves después de un rato.',
        'En la primera página, toca un icono para abrir una app. Debajo de los iconos ves si hay una alarma o un temporizador en marcha.',
      ],
      note: 'Las capturas están desactivadas en casi todas las páginas, para que nada tuyo acabe en un álbum por error.',
    },
    {
      title: 'La alarma',
      lead: '¿Estás en peligro? Mantén pulsada la barra de abajo. Tu círculo recibe el aviso al momento.',
      steps: [
        'Pon un dedo en la barra de abajo y no lo levantes hasta que la alarma se haya enviado.',
        'La página siguiente muestra a quién le ha llegado y quién ha respondido.',
        'Cuando estés a salvo, mantén pulsado el botón de esa página para terminar la alarma.',
      ],
      note: 'Kestrava no llama a la policía por ti. Si la necesitas, llama al número de emergencias.',
    },
    {
      title: 'Tu círculo',
      lead: 'Elige a tres colegas de confianza. Nadie más ve tu alarma.',
      steps: [
        'Abre "Tu círculo" y envía una invitación por nombre de usuario.',
        'Cada persona tiene que aceptar antes de que pueda llegarle una alarma.',
        'Mira una vez "Cómo funciona". Después ya puedes usar el temporizador.',
      ],
    },
    {
      title: 'Estad pendientes de mí',
      lead: '¿Vas a una cita? Pon el temporizador. Si se acaba el tiempo, tu círculo recibe un aviso.',
      steps: [
        'Di con quién has quedado, dónde y durante cuánto tiempo.',
        'Mantén pulsado el botón para empezar.',
        '¿Necesitas más tiempo? Añádelo. ¿Has terminado? Mantén pulsado el botón que dice que estás bien.',
      ],
      note: 'Recibes un recordatorio antes de que se acabe el tiempo.',
    },
    {
      title: 'Comprobar un número',
      lead: 'Antes de decir que sí, busca el número en Caveo. Quizá alguien ya conoce a este cliente.',
      steps: [
        'Abre Caveo y escribe un teléfono, un nombre de usuario o un correo.',
        'Lee lo que han contado otras personas y decide tú.',
        'Caveo también puede comprobar los números que te han llamado o escrito hace poco. Se comprueban, no se guardan.',
      ],
      note: 'Si no hay avisos, solo significa que nadie ha escrito nada todavía.',
    },
    {
      title: 'Red flags y green flags',
      lead: '¿Un cliente malo, o uno bueno? Deja una flag, y la siguiente persona lo sabrá.',
      steps: [
        'Elige red flag o green flag en la parte de abajo de Caveo.',
        'Cuenta lo que pasó, con tus palabras. Añade una foto si ayuda.',
        'Más adelante puedes añadir algo a tus avisos, o pedir que se retire uno.',
      ],
      note: 'Los demás miembros nunca ven quién ha escrito un aviso.',
    },
    {
      title: 'Mensajes',
      lead: 'Escribe y llama en privado. Solo lo podéis leer vosotros, ni siquiera nosotros.',
      steps: [
        'Toca Mensajes en la barra y, la primera vez, elige un nombre.',
        'Busca a alguien por su nombre, o enséñale tu código.',
        'En cada conversación puedes hacer que los mensajes desaparezcan al cabo de un tiempo.',
      ],
    },
    {
      title: 'Shout y Ovelo',
      lead: 'Pide una habitación, busca compañía para un dúo, o cuenta una historia sin que nadie sepa que es tuya.',
      steps: [
        'Shout es un tablón de anuncios cortos. Las respuestas abren una conversación privada.',
        'Ovelo es para historias. Nuestro equipo lee cada una antes de publicarla.',
        '¿Hay algo malo en una publicación? Denúnciala desde su menú.',
      ],
    },
    {
      title: 'Tu anuncio',
      lead: 'Anúnciate en Escorts. Tú decides quién puede escribirte, y cuándo tienes tiempo.',
      steps: [
        'Abre Escorts y sigue los pasos: nombre, zona, oferta, fotos, tarifas, contacto.',
        'Envíalo para que lo aprobemos. Te avisamos cuando esté publicado.',
        'Muestra que tienes tiempo cuando lo tengas, o pon el anuncio en pausa cuando no.',
      ],
    },
    {
      title: 'Dar Ozor y tu cuenta',
      lead: 'Lee el manual, también sin conexión. Idioma, contraseña y dispositivos están en Cuenta. ¡Cuídate!',
      steps: [
        'Dar Ozor guarda sus documentos en tu teléfono. La tarjeta de crisis está al pie de la primera página.',
        'En Cuenta cambias tu nombre, tu foto, tu idioma y tu contraseña.',
        '¿Has perdido el teléfono? Cierra su sesión en Seguridad, desde cualquier otro.',
      ],
      note: '¿Tienes preguntas? Escribe a soporte desde "Información legal y soporte".',
    },
  ],
};

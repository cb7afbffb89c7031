/*
 * Holds the replies that `answerTickets` sends, each in French, English and Arabic.
 */
import { text } from '#core/l10n/text.ts';

/**
 * `{name}` is filled in with the name of a writer, so each translation needs it.
 */
export const firstAnswer = text(
  "Bonjour {name}, merci de nous avoir écrit. Nous regardons cela de près. D'ici là, dites-nous ici tout ce qui peut nous aider à comprendre.",
  'Hello {name}, thank you for writing to us. We are taking a close look. Until then, tell us here whatever may help us understand.',
  'مرحبًا {name}، شكرًا لمراسلتنا. نحن ندرس الأمر عن كثب. في الأثناء، أخبرنا هنا بكل ما قد يساعدنا على الفهم.',
);
/**
 * Has no place for the name, although `answer` passes it to both texts.
 */
export const laterAnswer = text(
  "Merci, c'est noté. Nous vous répondons ici dès que nous en savons plus.",
  'Thank you, noted. We will answer here as soon as we know more.',
  'شكرًا، سجّلنا ذلك. سنجيبك هنا فور توفر معلومات إضافية.',
);

/*
 * Holds the app's words for failures in French, English and Arabic, each under a fixed key.
 * `ExplainedError` accepts such a key and looks up its text here, and `errorText` uses
 * `errors.generic` for any other kind of error unless its caller gives a text. Some entries have
 * placeholders, such as {status}, {to} or {current}: whoever creates the error must pass values
 * under the same names. If one is left unfilled, `errorText` notices the brace and turns to the
 * body sent by the server, then to the generic text. A placeholder therefore needs the same name
 * in all three languages.
 */
import { type Text, text } from './text.ts';

/** The app's own error messages. Those for refusals by the server are in `refusal-texts.ts`. */
export const errorTexts = {
  'errors.case_closed.detail': text(
    "Cette réparation est clôturée : elle n'est plus modifiable.",
    'This repair is closed: it can no longer be edited.',
    'هذا الإصلاح مغلق: لم يعد قابلًا للتعديل.',
  ),
  'errors.case_not_deletable.detail_status': text(
    'Une réparation au statut « {status} » ne peut pas être supprimée.',
    'A repair with the status “{status}” cannot be deleted.',
    'لا يمكن حذف إصلاح حالته «{status}».',
  ),
  'errors.client.device_mismatch': text(
    'Cet appareil ne correspond pas à votre session. Reconnectez-vous.',
    'This device does not match your session. Please sign in again.',
    'هذا الجهاز لا يطابق جلستك. سجّل الدخول من جديد.',
  ),
  'errors.client.device_revoked': text(
    "Cet appareil a été déconnecté de l'atelier. Reconnectez-vous.",
    'This device was signed out of the shop. Please sign in again.',
    'تم فصل هذا الجهاز عن الورشة. سجّل الدخول من جديد.',
  ),
  'errors.client.first_sign_in_offline': text(
    'Première connexion : internet requis',
    'First sign-in: internet needed',
    'أول تسجيل دخول: يلزم الاتصال بالإنترنت',
  ),
  'errors.client.no_pin_here': text(
    'Pas de code PIN sur cet appareil. Connectez-vous avec votre mot de passe.',
    'No PIN on this device. Sign in with your password.',
    'لا يوجد رمز PIN على هذا الجهاز. سجّل الدخول بكلمة المرور.',
  ),
  'errors.client.shop_switch_blocked': text(
    "Cet appareil a des modifications d'une autre boutique qui ne sont pas encore synchronisées. Reconnectez-vous à cette boutique et synchronisez avant d'en ouvrir une autre.",
    'This device has changes from another shop that are not synced yet. Sign back in to that shop and sync before opening another one.',
    'يحتوي هذا الجهاز على تعديلات من متجر آخر لم تتم مزامنتها بعد. أعد تسجيل الدخول إلى ذلك المتجر وقم بالمزامنة قبل فتح متجر آخر.',
  ),
  'errors.client.switch_offline': text(
    "Changer d'utilisateur demande internet pour le moment.",
    'Switching user needs internet for now.',
    'تبديل المستخدم يتطلب الإنترنت حاليًا.',
  ),
  'errors.client.timeout': text(
    'Le serveur met trop de temps à répondre. Réessayez.',
    'The server took too long to respond. Please try again.',
    'استغرق الخادم وقتًا طويلًا للرد. حاول مرة أخرى.',
  ),
  'errors.client.update_required': text(
    "Cette version de l'application n'est plus prise en charge. Installez la dernière version pour continuer.",
    'This version of the app is no longer supported. Install the latest version to continue.',
    'هذا الإصدار من التطبيق لم يعد مدعومًا. ثبّت أحدث إصدار للمتابعة.',
  ),
  'errors.client.validation_failed': text(
    'Certains champs sont invalides. Corrigez-les puis réessayez.',
    'Some fields are invalid. Fix them and try again.',
    'بعض الحقول غير صالحة. صحّحها ثم حاول مرة أخرى.',
  ),
  'errors.conflict': text(
    'Cet élément a été modifié ailleurs. Vérifiez-le, puis réessayez.',
    'This item was changed elsewhere. Check it, then try again.',
    'تم تعديل هذا العنصر في مكان آخر. تحقّق منه ثم حاول مرة أخرى.',
  ),
  'errors.forbidden': text(
    "Vous n'avez pas le droit d'effectuer cette action.",
    'You are not allowed to do this.',
    'ليس لديك صلاحية لتنفيذ هذا الإجراء.',
  ),
  'errors.generic': text(
    'Une erreur est survenue. Réessayez.',
    'Something went wrong. Please try again.',
    'حدث خطأ. حاول مرة أخرى.',
  ),
  'errors.invalid_credentials.detail': text(
    'Téléphone ou mot de passe incorrect.',
    'Wrong phone or password.',
    'الهاتف أو كلمة المرور غير صحيحة.',
  ),
  'errors.invalid_status_transition.detail_sync': text(
    'Le statut a été changé sur un autre appareil : {current}. Votre changement : {requested}.',
    'The status was changed on another device: {current}. Your change: {requested}.',
    'تم تغيير الحالة على جهاز آخر: {current}. تغييرك: {requested}.',
  ),
  'errors.invalid_transition': text(
    "Ce changement de statut n'est pas possible.",
    'This status change is not possible.',
    'تغيير الحالة هذا غير ممكن.',
  ),
  'errors.invalid_transition.detail_same': text(
    'Le statut est déjà « {to} ».',
    'The status is already “{to}”.',
    'الحالة هي «{to}» مسبقًا.',
  ),
  'errors.item_decision_locked.detail': text(
    'La décision pour cet appareil ne peut plus être changée.',
    'The decision for this device can no longer be changed.',
    'لم يعد بالإمكان تغيير القرار الخاص بهذا الجهاز.',
  ),
  'errors.item_has_used_parts.detail': text(
    "Des pièces ont été utilisées sur cet appareil : retirez-les d'abord.",
    'Parts were used on this device: remove them first.',
    'تم استعمال قطع على هذا الجهاز: أزلها أولًا.',
  ),
  'errors.items_locked.detail': text(
    'Les appareils de cette réparation ne peuvent plus être changés.',
    'The devices of this repair can no longer be changed.',
    'لم يعد بالإمكان تغيير أجهزة هذا الإصلاح.',
  ),
  'errors.last_item.detail': text(
    'Une réparation garde au moins un appareil.',
    'A repair keeps at least one device.',
    'يجب أن يبقى جهاز واحد على الأقل في الإصلاح.',
  ),
  'errors.network': text(
    'Impossible de joindre le serveur.',
    'Cannot reach the server.',
    'تعذّر الوصول إلى الخادم.',
  ),
  'errors.not_found': text('Élément introuvable.', 'Item not found.', 'العنصر غير موجود.'),
  'errors.server': text(
    'Le serveur a rencontré un problème. Réessayez dans quelques minutes.',
    'The server ran into a problem. Try again in a few minutes.',
    'واجه الخادم مشكلة. أعد المحاولة بعد بضع دقائق.',
  ),
  'errors.client.wrong_password': text(
    'Mot de passe incorrect.',
    'Wrong password.',
    'كلمة المرور غير صحيحة.',
  ),
  'errors.too_many_requests': text(
    'Trop de demandes. Réessayez dans quelques minutes.',
    'Too many requests. Try again in a few minutes.',
    'طلبات كثيرة. حاول مجددًا بعد بضع دقائق.',
  ),
  'errors.unauthenticated': text(
    'Votre session a expiré. Reconnectez-vous.',
    'Your session has expired. Please sign in again.',
    'انتهت صلاحية جلستك. سجّل الدخول من جديد.',
  ),
} satisfies Readonly<Record<`errors.${string}`, Text>>;

/**
 * The exact keys as a union, taken from the object itself. This depends on `satisfies`, which
 * checks that each key starts with `errors.` and each value is a `Text`, but keeps the literal
 * keys. Had the object been annotated with the `Record` type, this union would widen to any string
 * with that prefix. As it is, `new ExplainedError` accepts 'errors.network' and the compiler
 * rejects a misspelt 'errors.netwrk'. Renaming or removing an entry likewise fails to compile
 * wherever its key is still used through this type.
 */
export type ErrorKey = keyof typeof errorTexts;

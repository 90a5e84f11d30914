import { computed, ref } from 'vue'

/** What is wrong with the fields of a form, by their names. Nothing is said until the user tries to send the form. */
export function fieldErrors<Errors extends object>(find: () => Errors) {
  const found = computed(find)
  const failed = ref(false)
  return {
    errors: computed(() => (failed.value ? found.value : undefined)),
    /** Whether the form can be sent; where it cannot, each field says from now on what is wrong with it. */
    check() {
      failed.value = Object.values(found.value).some(Boolean)
      return !failed.value
    },
    /** For a form that begins anew */
    clear() {
      failed.value = false
    },
  }
}

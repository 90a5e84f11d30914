import { computed, ref } from 'vue'

/** What is wrong with the fields of a form, by their names. They say nothing until somebody tries to send it. */
export function fieldErrors<Errors extends object>(find: () => Errors) {
  const found = computed(find)
  const tried = ref(false)
  return {
    errors: computed(() => (tried.value ? found.value : undefined)),
    /** Whether the form can be sent; from now on each field says what is wrong with it. */
    check() {
      tried.value = true
      return !Object.values(found.value).some(Boolean)
    },
    /** For a form that begins anew */
    clear() {
      tried.value = false
    },
  }
}
